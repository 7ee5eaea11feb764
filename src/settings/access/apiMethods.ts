import { t } from '@/core/text/i18n'
import { useValidators } from '@/uikit/fields/validators'

/** What the customer can allow his programs; a title is translated where it is shown. */
export const apiMethodList = [
  { name: 'account', title: 'Управление аккаунтом' },
  { name: 'domains', title: 'Управление доменами' },
  { name: 'dns', title: 'Управление DNS' },
  { name: 'sites', title: 'Управление сайтами{#api}' },
  { name: 'mysql', title: 'Управление базами данных' },
  { name: 'ftp', title: 'Управление FTP-аккаунтами{#api}' },
  { name: 'mail', title: 'Управление почтой' },
  { name: 'backup', title: 'Управление резервными копиями' },
  { name: 'cloud', title: 'Управление облаком' },
]

const signs = '.,/<>?;:"\'`!@#$%^&*()[]{}_+-=|~'

export const validateApiPassword = (password: string) =>
  /^[\w\s./<>?;:"'`!@#$%^&*()[\]{}+=|\\,~-]{6,64}$/.test(password.trim())
    ? useValidators().validateEdges(password)
    : t('От 6 до 64 символов, только английские буквы, цифры и знаки {0}', [signs])
