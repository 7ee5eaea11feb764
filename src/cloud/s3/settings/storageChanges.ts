/** The changes of a storage's settings. Each gives the changed record, or throws. */
import { readDomainTrouble, useServiceChanges, type DomainTrouble } from '@/cloud/console'
import { editOf } from '@/core/changes/edits'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Service } from '@/service-definitions/cloud.v1'
import { S3ServiceHttpClient, type CorsRule, type S3Reply } from '@/service-definitions/cloudS3.v1'

const client = () => createServiceClient(S3ServiceHttpClient)

const changed = async (service: Service, request: Promise<S3Reply<string>>, failure: string): Promise<Service> => ({
  ...service,
  s3: await accept(request, 's3', {}, failure),
})

const change = (service: Service, failure: string, send: (service_id: string) => Promise<S3Reply<string>>) =>
  useServiceChanges().change(service.id, () => changed(service, send(service.id), failure))

export const changeAccessKey = (service: Service) =>
  change(service, t('Не удалось сгенерировать ключи, повторите попытку позже'), (service_id) =>
    client().changeAccessKey({ service_id }),
  )

export const changePublic = (service: Service, isPublic: boolean) =>
  change(service, t('Не удалось сохранить изменения'), (service_id) =>
    client().changePublic({ service_id, public: isPublic }),
  )

export const enableFtp = (service: Service, enable: boolean) =>
  change(service, t('Не удалось сохранить изменения'), (service_id) => client().enableFtp({ service_id, enable }))

/** `onTrouble` hears of a refusal that the customer can mend. */
export const changeDomain = (service: Service, fqdn: string, onTrouble: (trouble?: DomainTrouble) => void) =>
  change(service, t('Не удалось прикрепить поддомен к объектному хранилищу'), async (service_id) => {
    const reply = await client().changeDomain({ service_id, fqdn })
    const error = reply?.error
    if (error && error.code !== 'SERVICE_DISABLED')
      onTrouble(await readDomainTrouble([{ ...error, code: error.code, domain: fqdn }]))
    return reply
  })

const editCors = (id: string, edit: (rules: CorsRule[]) => CorsRule[]) =>
  useServiceChanges().edit(id, (newest) => {
    const failure = t('Не удалось сохранить настройки')
    if (!newest.s3) throw new RefusalError(undefined, {}, failure)
    return changed(newest, client().changeCors({ service_id: id, cors: edit(newest.s3.cors ?? []) }), failure)
  })

/** `opened` is absent for a new rule. When it has gone meanwhile, the values become a new one. */
export function saveCorsRule(id: string, values: CorsRule, opened?: CorsRule) {
  const isOpened = (rule: CorsRule) => !!opened && rule.id === opened.id
  const edit = editOf(opened ?? {}, { ...opened, ...values })
  return editCors(id, (rules) =>
    rules.some(isOpened) ? rules.map((rule) => (isOpened(rule) ? edit(rule) : rule)) : [...rules, values],
  )
}

export const removeCorsRule = (id: string, ruleId?: string) =>
  editCors(id, (rules) => rules.filter((rule) => rule.id !== ruleId))
