/** The changes of a storage's settings. Each gives the changed record, or throws. */
import { readCloudService, readDomainTrouble, useServiceChanges, type DomainTrouble } from '@/cloud/console'
import { editSince, isSame, noteAttempt } from '@/core/changes/edits'
import { unlessDone } from '@/core/errors/lostReply'
import { accept, RefusalError } from '@/core/errors/refusals'
import { t } from '@/core/text/i18n'
import { createServiceClient } from '@/core/transport/clients'
import type { Service } from '@/service-definitions/cloud.v1'
import { S3ServiceHttpClient, type CorsRule, type S3Reply, type S3Storage } from '@/service-definitions/cloudS3.v1'

const client = () => createServiceClient(S3ServiceHttpClient)

const changed = async (service: Service, request: Promise<S3Reply<string>>, failure: string): Promise<Service> => ({
  ...service,
  s3: await accept(request, 's3', {}, failure),
})

/** After a lost reply `isDone` tells from the newest record whether the change was made. */
function change(
  service: Service,
  failure: string,
  send: (service_id: string) => Promise<S3Reply<string>>,
  isDone: (s3: S3Storage) => boolean,
) {
  async function findChanged() {
    const s3 = (await readCloudService(service.id))?.s3
    return s3 && isDone(s3) && { ...service, s3 }
  }
  return useServiceChanges().change(service.id, () =>
    changed(service, send(service.id), failure).catch(unlessDone(findChanged)),
  )
}

export const changeAccessKey = (service: Service) =>
  change(
    service,
    t('Не удалось сгенерировать ключи, повторите попытку позже'),
    (service_id) => client().changeAccessKey({ service_id }),
    (s3) => s3.access_key !== service.s3?.access_key,
  )

export const changePublic = (service: Service, isPublic: boolean) =>
  change(
    service,
    t('Не удалось сохранить изменения'),
    (service_id) => client().changePublic({ service_id, public: isPublic }),
    (s3) => !!s3.public === isPublic,
  )

export const enableFtp = (service: Service, enable: boolean) =>
  change(
    service,
    t('Не удалось сохранить изменения'),
    (service_id) => client().enableFtp({ service_id, enable }),
    ({ ftp }) => (ftp?.status === 'ENABLED') === enable,
  )

/** `onTrouble` hears of a refusal that the customer can mend. */
export const changeDomain = (service: Service, fqdn: string, onTrouble: (trouble?: DomainTrouble) => void) =>
  change(
    service,
    t('Не удалось прикрепить поддомен к объектному хранилищу'),
    async (service_id) => {
      const reply = await client().changeDomain({ service_id, fqdn })
      const error = reply?.error
      if (error && error.code !== 'SERVICE_DISABLED')
        onTrouble(await readDomainTrouble([{ ...error, code: error.code, domain: fqdn }]))
      return reply
    },
    (s3) => (s3.fqdn ?? '') === fqdn,
  )

const origins = (rules: CorsRule[] = []) => rules.map(({ fqdn }) => fqdn).join(' ')

const editCors = (id: string, edit: (rules: CorsRule[]) => CorsRule[]) =>
  useServiceChanges().edit(id, async (newest) => {
    const failure = t('Не удалось сохранить настройки')
    if (!newest.s3) throw new RefusalError(undefined, {}, failure)
    const cors = edit(newest.s3.cors ?? [])
    // After a lost reply a second press would add the rule again.
    async function findSaved() {
      const s3 = (await readCloudService(id))?.s3
      return s3 && origins(s3.cors) === origins(cors) && !isSame(s3.cors, newest.s3?.cors) && { ...newest, s3 }
    }
    return changed(newest, client().changeCors({ service_id: id, cors }), failure).catch(unlessDone(findSaved))
  })

/**
 * `known` holds the opened rule, or nothing for a new one; `service` is as it was then. When the rule has gone meanwhile, the
 * values become a new one.
 */
export function saveCorsRule({ id, s3 }: Service, values: CorsRule, known: CorsRule[]) {
  const opened = known[0]
  const rule = { ...opened, ...values }
  const edit = editSince(known, rule)
  const older = new Set(s3?.cors?.map((other) => other.id))
  // A new rule has no id, but an attempt without an answer may have added it.
  const isOpened = (other: CorsRule) =>
    opened?.id
      ? other.id === opened.id
      : !older.has(other.id) && known.some((sent) => isSame({ ...other, id: undefined }, sent))
  const saving = editCors(id, (rules) =>
    rules.some(isOpened) ? rules.map((other) => (isOpened(other) ? edit(other) : other)) : [...rules, values],
  )
  return noteAttempt(known, rule, saving)
}

export const removeCorsRule = (id: string, ruleId?: string) =>
  editCors(id, (rules) => rules.filter((rule) => rule.id !== ruleId))
