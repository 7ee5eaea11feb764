import { t } from '@/core/text/i18n'
import type { Registry } from '@/service-definitions/registry.v1'

type Key = 'sourceImage' | 'image' | 'chartPath' | 'chartFile' | 'chartRepository' | 'chartName' | 'chartVersion'

/** Fixed text, or a place for the customer's own value. */
export type CommandPart =
  | string
  | { key: Key; placeholder: string; /** Copied for an empty value, in place of the placeholder. */ fallback?: string }
export type CommandValues = Partial<Record<Key, string>>

export const joinCommand = (parts: CommandPart[], values: CommandValues) =>
  parts
    .map((part) => (typeof part === 'string' ? part : values[part.key]?.trim() || (part.fallback ?? part.placeholder)))
    .join('')

interface Commands {
  login: CommandPart[]
  push: CommandPart[][]
  pull: CommandPart[]
}

export function dockerCommands({ host = '', image_prefix = '' }: Registry): Commands {
  const source: CommandPart = { key: 'sourceImage', placeholder: t('локальный_образ') }
  const image: CommandPart = {
    key: 'image',
    placeholder: t('имя_репозитория:тег'),
    fallback: t('имя_репозитория:latest'),
  }
  return {
    login: [`docker login ${host}`],
    push: [
      ['docker tag ', source, ` ${image_prefix}/`, image],
      [`docker push ${image_prefix}/`, image],
    ],
    pull: [`docker pull ${image_prefix}/`, image],
  }
}

export function helmCommands({ host = '', image_prefix = '' }: Registry): Commands {
  const repository: CommandPart = { key: 'chartRepository', placeholder: t('имя_репозитория') }
  return {
    login: [`helm registry login ${host}`],
    push: [
      ['helm package ', { key: 'chartPath', placeholder: t('путь_к_директории_чарта') }],
      ['helm push ', { key: 'chartFile', placeholder: t('чарт.tgz') }, ` oci://${image_prefix}/`, repository],
    ],
    // The push appends the chart's name to the path.
    pull: [
      `helm pull oci://${image_prefix}/`,
      repository,
      '/',
      { key: 'chartName', placeholder: t('имя_чарта') },
      ' --version ',
      { key: 'chartVersion', placeholder: t('версия') },
    ],
  }
}
