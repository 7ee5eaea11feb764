import { t } from '@/core/text/i18n'
import { useNotifications } from '../feedback/notifications'
import { useCopyToClipboard } from '../utilities'

const characters = {
  lowerCase: 'abcdefghijklmnopqrstuvwxyz',
  upperCase: 'ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  numbers: '0123456789',
  symbols: '!%&*',
}
type CharacterClass = keyof typeof characters
const classes = Object.keys(characters) as CharacterClass[]

type PasswordOptions = Partial<Record<CharacterClass, boolean>> & {
  /** Every class chosen occurs at least once. */
  strict?: boolean
}

const hard: PasswordOptions = { lowerCase: true, upperCase: true, numbers: true, symbols: true, strict: true }

const randomBytes = new Uint8Array(256)
let used = randomBytes.length

function randomByte() {
  if (used === randomBytes.length) {
    crypto.getRandomValues(randomBytes)
    used = 0
  }
  return randomBytes[used++]
}

function randomCharacter(alphabet: string) {
  let index
  do index = randomByte()
  while (index >= alphabet.length) // a remainder instead would favour the first characters
  return alphabet[index]
}

/** "hard" is what password fields offer: every class, each at least once. */
export function generatePassword(length = 10, options: PasswordOptions | 'hard' = {}): string {
  const chosen = { lowerCase: true, upperCase: true, ...(options === 'hard' ? hard : options) }
  const alphabets = classes.filter((name) => chosen[name]).map((name) => characters[name])
  const alphabet = alphabets.join('')
  const password = Array.from({ length }, () => randomCharacter(alphabet)).join('')
  const complete = alphabets.every((own) => Array.from(own).some((character) => password.includes(character)))
  return complete || !chosen.strict ? password : generatePassword(length, options)
}

/** Made up for a field and not copied yet: nobody knows it. */
let uncopied = ''
export const makePassword = () => (uncopied = generatePassword(12, 'hard'))

export function copyPassword(password: string) {
  uncopied = ''
  void useCopyToClipboard()(password)
}

let offer = ''
/** For a dialog that closes once its password is in force: a made-up one can still be copied, from a message that stays. */
export function offerPassword(account: string, password: string) {
  if (password !== uncopied) return
  const { closeNotification, showNotification } = useNotifications()
  closeNotification(offer)
  offer = showNotification({
    type: 'eternal-success',
    title: account,
    message: t('Скопировать созданный пароль'),
    onNotificationClick: () => copyPassword(password),
  })
}

/** Nothing shows which password is in force. After a lost reply the customer therefore sets it anew. */
export const passwordInDoubt = () => t('Ответ сервера не получен: пароль мог измениться. Отправьте его ещё раз')
export const newAccountInDoubt = () =>
  t('Подтверждения нет, но запрос мог быть принят. Если запись уже есть в списке, задайте ей новый пароль')
