/** The older panel's sign-in service: recovery of a lost access, and the end of the older panel's own session. */
import { map, type Observable } from 'rxjs'
import { settings } from '@/config'
import { AppError } from '@/core/errors/errors'
import { ports } from '@/core/ports'
import { t } from '@/core/text/i18n'
import { AjaxJClient } from '@/core/transport/panelClient'
import type { UploadedFile } from '@/core/transport/upload'
import type { ContactCodeType } from './signIn/codeTypes'

interface Reply {
  code_id?: number
  code_destination?: string
  /** Either of the two is a refusal. */
  error?: unknown
  code?: number
  /** The account's contacts, partly hidden. */
  email?: string
  phone?: string
}

export enum SendCodeErrorCode {
  SendIsDeleted = -1,
  SendCodeNotConfirmedNumber = -19,
  SendIpLimitReached = -28,
  SendCodeSendForbidden = -29,
  SendCodePhoneChangeForbidden = -33,
  SendCodeWrongPhone = -34,
  SendCodeWrongEmail = -35,
  SendHourLimitExceeded = -42,
  SendDayLimitExceeded = -43,
  CheckHourLimitExceeded = -44,
  CheckDayLimitExceeded = -45,
  UserNotFound = 10001,
}
enum CheckCodeErrorCode {
  CheckCodeWrongCode = -36,
  CheckCodeTimeExpired = -40,
  CheckHourLimitExceeded = -44,
  CheckDayLimitExceeded = -45,
  UserNotFound = 10001,
}
enum CheckSelfieLimitsErrorCode {
  PhoneChangeForbidden = -33,
  UserNotFound = 10001,
}
enum CreateSelfieErrorCode {
  SelfieCreateIsDeleted = -1,
  SendAlreadyExists = -33,
  CheckCodeWrongCode = -36,
  CheckCodeTimeExpired = -40,
  SelfieCreateNumberInBlacklist = -50,
  UserNotFound = 10001,
}
export enum ChangePasswordErrorCode {
  AlreadyBeenUsed = -30,
  SamePassword = -31,
  CheckCodeWrongCode = -36,
  CheckCodeTimeExpired = -40,
  UserNotFound = 10001,
}

/** The text for a code, which means the same in every method. Undefined where the screen has words of its own. */
function describe(code: number) {
  switch (code) {
    case -1:
      return t('Аккаунт удалён')
    case -28:
      return `${t('Превышен лимит попыток с Вашего IP. Попробуйте повторить позже')}.`
    case -29:
      return t('Восстановление пароля запрещено для вашего аккаунта')
    case -30:
      return `${t('Этот пароль уже был использован ранее. Введите новый код подтверждения')}.`
    case -31:
      return t('Новый пароль должен отличаться от старого')
    case -33: {
      const address = settings.customerRelationsEmail
      return `${t('Данное действие невозможно. Напишите на ')}<a href="mailto:${address}">${address}</a>.`
    }
    case -36:
      return t('Неверный код')
    case -40:
      return t('Истёк срок действия кода')
    case -42:
      return `${t('Превышен лимит отправок кода. Следующая отправка будет доступна через час')}.`
    case -43:
      return `${t('Превышен лимит отправок кода. Следующая отправка будет доступна через сутки')}.`
    case -44:
      return `${t('Превышен лимит проверок кода. Следующая проверка будет доступна через час')}.`
    case -45:
      return `${t('Превышен лимит проверок кода. Следующая проверка будет доступна через сутки')}.`
    case -50:
      return t('Номер телефона находится в чёрном списке')
    case 10001:
      return `${t('Вы ввели некорректный логин. Пожалуйста, попробуйте еще раз')}.`
    default:
      return undefined
  }
}

/** A refusal of this service. A code that the method does not know gets the usual message. */
abstract class LoginServiceError extends AppError {
  declare readonly code: number | undefined
  constructor(reply: Reply, codes: Record<string, string | number>) {
    const isKnown = reply.code !== undefined && reply.code in codes
    super(isKnown ? describe(reply.code!) : undefined, reply.code, reply.code === -33) // its text holds a mail link
  }
}

export class SendCodeError extends LoginServiceError {
  override name = 'SendCodeError'
  readonly email: string | undefined
  readonly phone: string | undefined
  constructor(reply: Reply) {
    super(reply, SendCodeErrorCode)
    this.email = reply.email
    this.phone = reply.phone
  }
  get codeIsSendCodeNotConfirmedNumber() {
    return this.code === SendCodeErrorCode.SendCodeNotConfirmedNumber
  }
  get codeIsSendCodeWrongPhone() {
    return this.code === SendCodeErrorCode.SendCodeWrongPhone
  }
  get codeIsSendCodeWrongEmail() {
    return this.code === SendCodeErrorCode.SendCodeWrongEmail
  }
  get codeIsUserNotFound() {
    return this.code === SendCodeErrorCode.UserNotFound
  }
}
export class SendForgetPasswordCodeError extends SendCodeError {
  override name = 'SendForgetPasswordCodeError'
}
export class SendUnverifiedCodeError extends SendCodeError {
  override name = 'SendUnverifiedCodeError'
}
export class SendSelfieCodeError extends SendCodeError {
  override name = 'SendSelfieCodeError'
}

export class CheckCodeError extends LoginServiceError {
  override name = 'CheckCodeError'
  constructor(reply: Reply) {
    super(reply, CheckCodeErrorCode)
  }
  get codeIsCheckCodeTimeExpired() {
    return this.code === CheckCodeErrorCode.CheckCodeTimeExpired
  }
  get codeIsCheckCodeWrongCode() {
    return this.code === CheckCodeErrorCode.CheckCodeWrongCode
  }
}

export class CheckSelfieLimitsError extends LoginServiceError {
  override name = 'CheckSelfieLimitsError'
  constructor(reply: Reply) {
    super(reply, CheckSelfieLimitsErrorCode)
  }
  /** Also said while the provider still works on an earlier request. */
  get codeIsPhoneChangeForbidden() {
    return this.code === CheckSelfieLimitsErrorCode.PhoneChangeForbidden
  }
  get codeIsUserNotFound() {
    return this.code === CheckSelfieLimitsErrorCode.UserNotFound
  }
}

export class CreateSelfieError extends LoginServiceError {
  override name = 'CreateSelfieError'
  constructor(reply: Reply) {
    super(reply, CreateSelfieErrorCode)
  }
}

export class ChangePasswordError extends LoginServiceError {
  override name = 'ChangePasswordError'
  constructor(reply: Reply) {
    super(reply, ChangePasswordErrorCode)
  }
  get codeIsAlreadyBeenUsed() {
    return this.code === ChangePasswordErrorCode.AlreadyBeenUsed
  }
  /** No password can be set with this confirmation code any more. */
  get needsNewCode() {
    const { CheckCodeWrongCode, CheckCodeTimeExpired } = ChangePasswordErrorCode
    return this.code === CheckCodeWrongCode || this.code === CheckCodeTimeExpired
  }
}

interface CheckedCode {
  login: string
  codeId: number
  code: string
}
interface PhotoRequest extends CheckedCode {
  newPhone: string
  files: UploadedFile[]
  /** The files as the customer chose them, at the same positions. */
  originalFiles: File[]
}

/** A stored photo with what its own file tells; the storage's word counts where both name a thing. */
function describePhoto({ source }: UploadedFile, file?: File) {
  const { name = '', lastModified = '', size = 0, type = '' } = file ?? {}
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : ''
  return { name, lastModified, size, type, extension, ...source }
}

/** Every method answers with a stream of one reply, which a screen that closes leaves. */
export class LegacyLoginService {
  readonly #panel = new AjaxJClient()

  #ask(method: string, parameters?: object) {
    const reads = method === 'check_selfie_limits'
    return this.#panel.request<Reply>(`/login?ajaxj&method=ajaxj_${method}`, parameters, { reads })
  }
  /** `needsCode`: a reply without the code's id is a failure too. */
  #askFor(
    method: string,
    { login, ...parameters }: { login: string; [name: string]: unknown },
    Failure: new (reply: Reply) => AppError,
    needsCode = false,
  ): Observable<Reply> {
    return this.#ask(method, { login: login.trim().toLowerCase(), ...parameters }).pipe(
      map((reply) => {
        const code = Number(reply?.code ?? 0) // it may come as text
        if (reply?.error || code !== 0 || (needsCode && !reply?.code_id)) throw new Failure({ ...reply, code })
        return reply
      }),
    )
  }

  logout() {
    ports.setStatisticsUser('')
    return this.#ask('logout')
  }

  sendForgetPasswordCode(login: string) {
    return this.#askFor('send_pass_code', { login }, SendForgetPasswordCodeError, true).pipe(map(toSentCode))
  }

  sendUnverifiedCode(login: string, type: ContactCodeType | `${ContactCodeType}`) {
    return this.#askFor('send_unverified_code', { login, type }, SendUnverifiedCodeError, true).pipe(map(toSentCode))
  }

  sendSelfieCode(login: string, newPhone: string) {
    const message = { login, new_phone: newPhone.trim() }
    return this.#askFor('send_selfie_code', message, SendSelfieCodeError).pipe(map(toCheckedCode))
  }

  checkCode({ login, codeId, code }: CheckedCode) {
    const message = { login, code_id: codeId, code_text: code.trim() }
    return this.#askFor('check_code', message, CheckCodeError, true).pipe(map(toCheckedCode))
  }

  checkSelfieLimits(login: string) {
    return this.#askFor('check_selfie_limits', { login }, CheckSelfieLimitsError)
  }

  createSelfie({ login, newPhone, codeId, code, files, originalFiles }: PhotoRequest) {
    const message = {
      login,
      new_phone: newPhone.trim(),
      code_id: codeId,
      code_text: code.trim(),
      files: JSON.stringify(files.map((file, index) => describePhoto(file, originalFiles[index]))),
    }
    return this.#askFor('create_selfie', message, CreateSelfieError)
  }

  changePassword({ login, codeId, code, password }: CheckedCode & { password: string }) {
    const message = { login, code_id: codeId, code_text: code.trim(), password: password.trim() }
    return this.#askFor('change_password', message, ChangePasswordError).pipe(map(() => {}))
  }
}

const toCheckedCode = ({ code_id = 0 }: Reply) => ({ codeId: code_id })
const toSentCode = ({ code_id = 0, code_destination = '' }: Reply) => ({
  codeId: code_id,
  codeDestination: code_destination,
})
