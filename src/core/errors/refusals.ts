import { i18n, t } from '../text/i18n'
import { AjaxJClientRequestError, AppError, isAppError, isNotFound } from './errors'

type Code = string | number

interface Explanation {
  text: string
  /** What helps, where the text alone does not tell. */
  advice?: string
  /** The form's field that has to be changed; without one the text is a toast. */
  field?: string
}

/** What the customer is told for each code. Make it in a function: its texts follow the language. */
export type RefusalTable<Known extends Code> = Partial<Record<Known, string | Explanation>>

/**
 * The back end has said no. The store throws it; a form puts it under its `field`, anywhere else it ends as a toast.
 * A code without a text, or no code at all, is still a failure and gets `fallback` or the general text.
 *
 *     const refusals = (): RefusalTable<CreateErrorCode> => ({
 *       OUT_OF_LIMIT: t('Превышен лимит сайтов'),
 *       ALREADY_EXISTS: { text: t('Запись с таким логином уже создана'), field: 'login' },
 *     })
 *     const account = await accept(service.create(request), 'account', refusals())
 */
export class RefusalError<Known extends Code = Code> extends AppError {
  override name = 'RefusalError'
  declare readonly code: Known | undefined
  readonly field: string | undefined

  constructor(refusal?: { code?: Known } | Known | null, table: RefusalTable<NoInfer<Known>> = {}, fallback?: string) {
    const code = typeof refusal === 'object' ? refusal?.code : refusal
    const entry: string | Explanation | undefined =
      code !== undefined && Object.hasOwn(table, code) ? table[code] : undefined
    const {
      text = fallback,
      advice,
      field,
    }: Partial<Explanation> = typeof entry === 'string' ? { text: entry } : (entry ?? {})
    super(advice ? `${text?.replace(/\.$/, '')}. ${advice}` : text, code)
    this.field = field
  }
}

type CodeIn<Reply> = Reply extends { error?: infer Refused }
  ? Extract<NonNullable<Refused> extends { code?: infer Known } ? Known : Refused, Code>
  : never

type ErrorIn<Reply> = Reply extends { error?: unknown } ? Reply['error'] : undefined
/** A function makes the error where the screen needs more than a text. */
type Refusals<Reply> = RefusalTable<CodeIn<Reply>> | ((error: ErrorIn<Reply>) => Error)

const toError = <Reply>(error: ErrorIn<Reply>, refusals: Refusals<Reply>, fallback?: string) =>
  typeof refusals === 'function' ? refusals(error) : new RefusalError(error as Code, refusals, fallback)

/**
 * Gives what success brings in the reply's `field`, and throws a refusal without it. Where `error` doesn't tell why, it may have
 * been done all the same (see `outcomeOf`). A reply in another form is first brought into this one:
 * `accept(request.then(({ data }) => ({ ...data, error: data.errors })), …)`.
 */
export async function accept<Reply extends object, Field extends keyof Reply>(
  request: Promise<Reply | undefined>,
  field: Field,
  refusals: Refusals<Reply> = {},
  fallback?: string,
): Promise<Exclude<NonNullable<Reply[Field]>, false>> {
  const reply = await request
  const brought = reply?.[field]
  if (brought === undefined || brought === null || brought === false) {
    const refusal = (reply as { error?: ErrorIn<Reply> } | undefined)?.error as ErrorIn<Reply>
    const error = toError(refusal, refusals, fallback)
    if (isAppError(error)) error.isUnclear = brought !== false && refusal == null
    throw error
  }
  return brought as Exclude<NonNullable<Reply[Field]>, false>
}

/** For a switch, whose reply names the state now in force in `field`: "off" is an answer, too. */
export async function acceptState<Reply extends object, Field extends keyof Reply>(
  request: Promise<Reply | undefined>,
  field: Field,
  refusals: Refusals<Reply> = {},
) {
  const reply = await request
  const isOff = reply?.[field] === false && !(reply as { error?: unknown }).error
  return !isOff && Boolean(await accept(Promise.resolve(reply), field, refusals))
}

/**
 * For a method whose reply has no field that proves success. Gives the reply, unless `error` or `success: false` is in it.
 */
export async function unlessRefused<Reply extends { error?: unknown; success?: unknown } | undefined>(
  request: Promise<Reply>,
  refusals: Refusals<Reply> = {},
  fallback?: string,
) {
  const reply = await request
  if (reply?.error || reply?.success === false) throw toError(reply.error as ErrorIn<Reply>, refusals, fallback)
  return reply
}

/** With a code: whether it is this very refusal, for the few that a screen answers with more than a text. */
export const isRefusal = (error: unknown, code?: Code): error is RefusalError =>
  error instanceof RefusalError && (code === undefined || error.code === code)

/** Catches this very refusal and gives `reply` in its place: for one that means "it is so already". */
export const ifRefused =
  <Reply = undefined>(code: Code, reply?: Reply) =>
  (failure: unknown) => {
    if (isRefusal(failure, code)) return reply
    throw failure
  }

/** The older panel writes "no" as false, as 0 or as an empty text. */
export const isNo = (answer: unknown) => ['false', '0', ''].includes(String(answer))

/**
 * The older panel words its refusals itself: `panel.dropDb(request).catch(panelRefusal(t('Не удалось удалить БД.')))` turns
 * one into a RefusalError with that description, else with `fallback`. What has an identifier is a fault and stays one.
 */
export const panelRefusal =
  (fallback: string, { describes = true } = {}) =>
  (error: unknown): never => {
    if (!(error instanceof AjaxJClientRequestError) || !error.code || error.identifier) throw error
    const text = (describes && error.description) || fallback
    throw new RefusalError(error.code as Code, {}, i18n.global.te(text) ? t(text) : text)
  }

/**
 * Where the older panel gives only a number: `panel.cancelSwitch({}).catch(panelCode(refusals()))`. What the table lacks stays
 * a fault. A function makes the error of any answer that says no; `code` is NaN where that is no number.
 */
export const panelCode =
  <Known extends number>(refusals: RefusalTable<Known> | ((code: number) => Error | undefined)) =>
  (error: unknown): never => {
    if (!(error instanceof AjaxJClientRequestError)) throw error
    const code = Number(error.code)
    if (typeof refusals === 'function') throw refusals(code) ?? error
    throw Object.hasOwn(refusals, code) ? new RefusalError(code as Known, refusals) : error
  }

/** Catches a 404 and gives `reply` in its place. For a removal that means: gone already. */
export const ifNotFound =
  <Reply>(reply?: Reply) =>
  (failure: unknown) => {
    if (isNotFound(failure)) return reply
    throw failure
  }
