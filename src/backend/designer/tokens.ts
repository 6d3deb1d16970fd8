import type { SqlDialect } from '@/shared/data/sqlDialect'
import { NON_ALIAS_KEYWORDS } from '@/shared/sql/identifiers'
import { RESERVED_WORDS } from '@/shared/sql/reservedWords'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { Pause } from './pause'

export interface Token {
  /** A `name` is quoted, a `word` is not. */
  kind: 'word' | 'name' | 'text' | 'number' | 'variable' | 'sign'
  source: string
  /** A word in upper case or a sign, as the grammar asks for it; empty for all else. */
  key: string
  start: number
  end: number
}

const CODE = new RegExp(
  [
    String.raw`(?<number>(?:0x[\da-f]+|(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?))`,
    String.raw`(?<word>(?:#*[\p{L}_])[\p{L}\p{M}\d_$#]*)`,
    String.raw`(?<variable>(?:@@?|\$|:)\w+)`,
    String.raw`->>?|#>>?|<=>|<->|!?~[~*]?|@>|<@|@@|&&|\|\||<<|>>|[<>!=^:]=|<>|![<>]|::|=>|\*\*|//|\S`,
  ].join('|'),
  'giu',
)

const CODE_KINDS = ['number', 'word', 'variable'] as const

const tokensOfCode = (code: string, offset: number): Token[] =>
  [...code.matchAll(CODE)].map(({ 0: source, index, groups }) => {
    const kind = CODE_KINDS.find((candidate) => groups?.[candidate]) ?? 'sign'
    const key = kind === 'word' || kind === 'sign' ? source.toUpperCase() : ''
    return { kind, source, key, start: offset + index, end: offset + index + source.length }
  })

/** The tokens of a text without comments, with its quotes read as its own server reads them. */
export const tokenize = (sql: string, dialect: SqlDialect): Token[] => {
  const runs: Token[][] = []
  let codeStart = 0
  let at = 0
  for (const { kind, source } of splitSql(sql, dialect)) {
    const start = at
    at += source.length
    if (kind !== 'text' && kind !== 'name') continue
    runs.push(tokensOfCode(sql.slice(codeStart, start), codeStart), [
      { kind, source, key: '', start, end: at },
    ])
    codeStart = at
  }
  return [...runs.flat(), ...tokensOfCode(sql.slice(codeStart), codeStart)]
}

/** What the server makes of a name that has no quotes. */
const foldName = (word: string, dialect: SqlDialect): string => {
  if (dialect === 'oracle') return word.toUpperCase()
  return dialect === 'postgres' ? word.replace(/[A-Z]+/g, (letters) => letters.toLowerCase()) : word
}

const CLOSERS: Partial<Record<string, string>> = { '(': ')', '[': ']', '{': '}' }

/** A position in a statement's tokens. Anything unexpected there pauses the sync. */
export class Cursor {
  readonly sql: string
  readonly dialect: SqlDialect
  readonly tokens: Token[]
  at = 0

  constructor(sql: string, dialect: SqlDialect) {
    this.sql = sql
    this.dialect = dialect
    this.tokens = tokenize(sql, dialect)
  }

  peek(ahead = 0): Token | undefined {
    return this.tokens[this.at + ahead]
  }

  next(): Token {
    const token = this.tokens[this.at++]
    if (!token) throw new Pause('syntax')
    return token
  }

  /** Whether these words and signs come next, one after the other. */
  sees(...keys: string[]): boolean {
    return keys.every((key, ahead) => this.peek(ahead)?.key === key)
  }

  take(...keys: string[]): boolean {
    const found = this.sees(...keys)
    if (found) this.at += keys.length
    return found
  }

  /** Takes the first of the phrases that comes next, and returns it. */
  takeAny(...phrases: string[]): string | undefined {
    return phrases.find((phrase) => this.take(...phrase.split(' ')))
  }

  expect(...keys: string[]): void {
    if (!this.take(...keys)) throw new Pause('syntax')
  }

  list<Item>(read: () => Item): Item[] {
    const items = [read()]
    while (this.take(',')) items.push(read())
    return items
  }

  /** Steps over one token, or over a pair of brackets with all that is inside. */
  skip(): void {
    const closer = CLOSERS[this.next().key]
    while (closer && !this.take(closer)) this.skip()
  }

  /** The text as it was typed, from the token at `start` up to here. */
  sourceFrom(start: number): string {
    return this.sql.slice(this.tokens[start]?.start, this.tokens[this.at - 1]?.end)
  }

  seesName(): boolean {
    const token = this.peek()
    return token?.kind === 'name' || (token?.kind === 'word' && !RESERVED_WORDS[this.dialect].has(token.key))
  }

  /** The name as the server knows it, so that quoting it changes nothing. */
  name(): string {
    const { kind, source } = this.next()
    if (kind !== 'name' && kind !== 'word') throw new Pause('syntax')
    return kind === 'word' ? foldName(source, this.dialect) : unquoteSqlIdentifier(source)
  }

  /** The name behind a column or a table, with or without AS. */
  alias(): string | undefined {
    const hasAlias = this.take('AS') || (this.seesName() && !NON_ALIAS_KEYWORDS.has(this.peek()?.key ?? ''))
    if (!hasAlias) return undefined
    const inQuotes = /^(?:'([^'\\]+)'|"([^"\\]+)")$/.exec(this.peek()?.source ?? '')
    if (inQuotes) this.next()
    const alias = inQuotes?.[1] ?? inQuotes?.[2] ?? this.name()
    // The graph's aliases are trimmed.
    if (!alias || alias !== alias.trim()) throw new Pause('complex')
    return alias
  }
}
