/** What the sort menus of tasks and runs have in common. */
import { t } from '@/core/text/i18n'

export const sortGoals = { asc: 'sort-asc-option', desc: 'sort-desc-option' }

export const commandSort = () => ({ value: 'command', asc: `${t('Команда')} (A-z)`, desc: `${t('Команда')} (z-A)` })
