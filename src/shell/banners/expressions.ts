/**
 * The expressions in conditions and texts of the provider's banners. They come from outside, so they are read here and
 * never run as a script, and their names reach own fields of the data alone.
 */
interface ExpressionContext {
  sources: Record<string, unknown>
  functions: Record<string, (argument?: unknown) => unknown>
}

type Evaluate = (context: ExpressionContext) => unknown

export interface Expression {
  evaluate: Evaluate
  /** Names of the sources that it reads, and of the functions that it calls. */
  sources: Set<string>
  functions: Set<string>
}

interface Token {
  kind: 'text' | 'number' | 'path' | 'sign' | 'end'
  text: string
  at: number
}

const tokenForms =
  /\s*(?:(?<text>"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*')|(?<number>-?\d+(?:\.\d+)?)|(?<path>[a-z_]\w*(?:\.[a-z_]\w*)*)|(?<sign>===|!==|==|!=|<=|>=|&&|\|\||[<>!()]))/isy
const constants: Record<string, unknown> = { true: true, false: false, null: null }

function fail(source: string, expected: string, { text, at }: Pick<Token, 'text' | 'at'>): never {
  const before = source.slice(0, at).split('\n')
  const place = `${before.length}:${before.at(-1)!.length + 1}`
  throw new SyntaxError(`Expected ${expected} but found ${text ? `"${text}"` : 'the end'} at ${place}`)
}

function tokenize(source: string) {
  const tokens: Token[] = []
  const end = source.trimEnd().length
  tokenForms.lastIndex = 0
  for (let at = 0; at < end; at = tokenForms.lastIndex) {
    const groups = tokenForms.exec(source)?.groups
    const [kind, text] = Object.entries(groups ?? {}).find(([, found]) => found !== undefined) ?? []
    if (!kind || !text) fail(source, 'a value or an operator', { text: source.slice(at).trim()[0], at })
    tokens.push({ kind: kind as Token['kind'], text, at: tokenForms.lastIndex - text.length })
  }
  return [...tokens, { kind: 'end', text: '', at: end } satisfies Token]
}

const ownField = (holder: unknown, name: string) =>
  typeof holder === 'object' && holder !== null && Object.hasOwn(holder, name)
    ? (holder as Record<string, unknown>)[name]
    : null

/** What the back end sends as a text may be meant as a number; what is absent is neither less nor more than anything. */
const compare: Record<string, (a: unknown, b: unknown) => boolean> = {
  '===': (a, b) => a === b,
  '!==': (a, b) => a !== b,
  '==': (a, b) => a === b || (a != null && b != null && String(a) === String(b)),
  '!=': (a, b) => !compare['=='](a, b),
  '<': (a, b) => a != null && b != null && (a as number) < (b as number),
  '>': (a, b) => compare['<'](b, a),
  '<=': (a, b) => a != null && b != null && (a as number) <= (b as number),
  '>=': (a, b) => compare['<='](b, a),
}

/** Binds from loose to tight: `||`, `&&`, comparisons, `!`. */
export function parseExpression(source: string): Expression {
  const tokens = tokenize(source)
  const sources = new Set<string>()
  const functions = new Set<string>()
  const take = (...signs: string[]) =>
    tokens[0].kind === 'sign' && signs.includes(tokens[0].text) ? tokens.shift()!.text : undefined
  const demand = (sign: string) => take(sign) ?? fail(source, `"${sign}"`, tokens[0])

  function either(): Evaluate {
    const left = both()
    if (!take('||')) return left
    const right = either()
    return (context) => left(context) || right(context)
  }

  function both(): Evaluate {
    const left = comparison()
    if (!take('&&')) return left
    const right = both()
    return (context) => left(context) && right(context)
  }

  function comparison(): Evaluate {
    const left = operand()
    const operator = take(...Object.keys(compare))
    if (!operator) return left
    const right = operand()
    return (context) => compare[operator](left(context), right(context))
  }

  function operand(): Evaluate {
    if (take('!')) {
      const negated = operand()
      return (context) => !negated(context)
    }
    if (take('(')) {
      const inner = either()
      demand(')')
      return inner
    }
    const token = tokens.shift()!
    if (token.kind === 'text') return () => token.text.slice(1, -1).replace(/\\(.)/gs, '$1')
    if (token.kind === 'number') return () => Number(token.text)
    if (token.kind !== 'path') fail(source, 'a value', token)
    if (take('(')) return call(token)
    if (Object.hasOwn(constants, token.text)) return () => constants[token.text]
    const [name, ...fields] = token.text.split('.')
    sources.add(name)
    return ({ sources: answers }) => fields.reduce(ownField, ownField(answers, name))
  }

  function call({ text: name, at }: Token): Evaluate {
    const argument = take(')') ? undefined : either()
    if (argument) demand(')')
    functions.add(name)
    return (context) => {
      const called = ownField(context.functions, name)
      return typeof called === 'function'
        ? called(argument?.(context))
        : fail(source, 'a known function', { text: name, at })
    }
  }

  const evaluate = either()
  if (tokens[0].kind !== 'end') fail(source, 'an operator or the end', tokens[0])
  return { evaluate, sources, functions }
}
