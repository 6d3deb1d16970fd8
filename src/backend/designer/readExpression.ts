import { quoteIdent } from '@/shared/sql/quoting'
import { RESERVED_WORDS } from '@/shared/sql/reservedWords'
import { wordsOf } from '@/shared/wordsOf'
import { Pause } from './pause'
import type { Cursor } from './tokens'

export interface ColumnReference {
  kind: 'column'
  text: string
  qualifier?: string
  name: string
}

/**
 * `text` is the expression with its columns quoted and all tokens in their old order, so the server's
 * operator precedence doesn't matter. Only what the graph takes apart has a kind of its own.
 */
export type Expression =
  | ColumnReference
  | { kind: 'star'; text: string; qualifier?: string }
  | { kind: 'call'; text: string; name: string; distinct: boolean; args: Expression[] }
  | { kind: 'comparison'; text: string; left: Expression; operator: string; right: Expression }
  | { kind: 'and'; text: string; parts: Expression[] }
  | { kind: 'or'; text: string }
  | { kind: 'group'; text: string; inner: Expression }
  | { kind: 'number'; text: string }
  | { kind: 'other'; text: string }

const other = (text: string): Expression => ({ kind: 'other', text })
const commaList = (items: Expression[]): string => items.map(({ text }) => text).join(', ')

/** Skips a token that has no rule here, and keeps it as it was typed. */
const keep = (cursor: Cursor, start = cursor.at): Expression => {
  cursor.skip()
  return other(cursor.sourceFrom(start))
}

const keepUpTo = (cursor: Cursor, ...ends: string[]): Expression => {
  const start = cursor.at
  do cursor.skip()
  while (!ends.some((end) => cursor.sees(end)))
  return other(cursor.sourceFrom(start))
}

/** Reads the next parentheses. If `read` fails, the text from `start` on stays as typed. */
const inParentheses = (cursor: Cursor, start: number, read: () => Expression): Expression => {
  const open = cursor.at
  try {
    cursor.expect('(')
    const expression = read()
    cursor.expect(')')
    return expression
  } catch (error) {
    if (!(error instanceof Pause) || error.reason !== 'syntax') throw error
    cursor.at = open
    return keep(cursor, start)
  }
}

/** Their first argument is a date part or a type, however much it looks like a column. */
const UNQUOTED_FIRST_ARG_FUNCTIONS = wordsOf(`
  DATEADD DATEDIFF DATEDIFF_BIG DATEPART DATENAME DATETRUNC DATE_BUCKET TIMESTAMPADD TIMESTAMPDIFF CONVERT
  TRY_CONVERT GET_FORMAT
`)

const readArguments = (cursor: Cursor, written: string): Expression => {
  const name = written.toUpperCase()
  if (name === 'CAST' || name === 'TRY_CAST') {
    const operand = readExpression(cursor)
    cursor.expect('AS')
    return other(`${name}(${operand.text} AS ${keepUpTo(cursor, ')').text})`)
  }
  if (name === 'EXTRACT') {
    const field = cursor.next().source
    cursor.expect('FROM')
    return other(`EXTRACT(${field} FROM ${readExpression(cursor).text})`)
  }
  const endsInKeyword = name === 'NORMALIZE' || (name === 'CONVERT' && cursor.dialect === 'mysql')
  if (endsInKeyword) return other(`${written}(${keepUpTo(cursor, ')').text})`)

  const distinct = cursor.take('DISTINCT')
  const first = cursor.at
  const readArgument = () =>
    cursor.at === first && UNQUOTED_FIRST_ARG_FUNCTIONS.includes(name)
      ? keepUpTo(cursor, ',', ')')
      : readListItem(cursor)
  const args = cursor.sees(')') ? [] : cursor.list(readArgument)
  const callee = /^(?:SUM|COUNT|AVG|MIN|MAX)$/.test(name) ? name : written
  const text = `${callee}(${distinct ? 'DISTINCT ' : ''}${commaList(args)})`
  return { kind: 'call', text, name, distinct, args }
}

const readCall = (cursor: Cursor, start: number): Expression => {
  const name = cursor.sourceFrom(start)
  // Oracle's outer join sign, which doesn't go with JOIN clauses.
  if (cursor.sees('(', '+', ')')) throw new Pause('complex')
  let call = inParentheses(cursor, start, () => readArguments(cursor, name))
  while (cursor.peek(cursor.sees('WITHIN') ? 2 : 1)?.key === '(') {
    if (!cursor.takeAny('FILTER', 'WITHIN GROUP', 'KEEP', 'AGAINST')) break
    call = keep(cursor, start)
  }
  return call
}

const readCase = (cursor: Cursor): Expression => {
  const parts = ['CASE']
  if (!cursor.sees('WHEN')) parts.push(readExpression(cursor).text)
  while (!cursor.take('END')) {
    const keyword = cursor.takeAny('WHEN', 'THEN', 'ELSE')
    if (!keyword) throw new Pause('syntax')
    parts.push(keyword, readExpression(cursor).text)
  }
  return other([...parts, 'END'].join(' '))
}

const TIME_UNIT = /^(?:(?:YEAR|QUARTER|MONTH|WEEK|DAY|HOUR|MINUTE|(?:MILLI|MICRO)?SECOND|DECADE)S?_?){1,2}$/

const readInterval = (cursor: Cursor): Expression => {
  const parts = ['INTERVAL', readOperand(cursor).text]
  while (TIME_UNIT.test(cursor.peek()?.key ?? '') || cursor.sees('TO')) parts.push(cursor.next().key)
  return other(parts.join(' '))
}

/** Values that are written as a bare word. In quotes they would be columns. */
const VALUE_WORDS = wordsOf('NULL TRUE FALSE CURRENT_DATE CURRENT_TIME CURRENT_TIMESTAMP')
const SERVER_VALUE_WORDS = {
  sqlite: [],
  tsql: wordsOf('CURRENT_USER SESSION_USER SYSTEM_USER USER'),
  mysql: wordsOf('CURRENT_USER LOCALTIME LOCALTIMESTAMP UTC_DATE UTC_TIME UTC_TIMESTAMP UNKNOWN'),
  postgres: wordsOf('CURRENT_USER SESSION_USER USER CURRENT_SCHEMA LOCALTIME LOCALTIMESTAMP UNKNOWN'),
  duckdb: wordsOf('CURRENT_USER SESSION_USER CURRENT_SCHEMA LOCALTIME LOCALTIMESTAMP UNKNOWN'),
  oracle: wordsOf('SYSDATE SYSTIMESTAMP LOCALTIMESTAMP DBTIMEZONE SESSIONTIMEZONE USER UID ROWNUM ROWID'),
}

/** Whether the next word gives a type to the text behind it: `DATE '2026-01-01'`, `N'Łódź'`. */
const seesTypedText = (cursor: Cursor): boolean => {
  const [word, text] = [cursor.peek(), cursor.peek(1)]
  if (word?.kind !== 'word' || text?.kind !== 'text') return false
  const takesAnyType = cursor.dialect === 'postgres' || cursor.dialect === 'duckdb'
  return (
    word.end === text.start ||
    /^(?:DATE|TIME|TIMESTAMP)$/.test(word.key) ||
    (takesAnyType && cursor.seesName())
  )
}

const STRUCTURE_WORDS = wordsOf('SELECT FROM WHERE HAVING ON AND OR WHEN THEN ELSE DISTINCT IN')

const readReference = (cursor: Cursor): Expression => {
  const start = cursor.at
  const isCallable = cursor.peek(1)?.key === '(' && !STRUCTURE_WORDS.includes(cursor.peek()?.key ?? '')
  if (!cursor.seesName() && !isCallable) throw new Pause('syntax')
  const path = [cursor.name()]
  while (!cursor.sees('.', '*') && cursor.take('.')) path.push(cursor.name())
  if (cursor.sees('(')) return readCall(cursor, start)

  const isStar = cursor.take('.', '*')
  // With an alias on the card, a name with a schema before the table no longer finds it.
  if (path.length > (isStar ? 1 : 2)) throw new Pause('complex')
  const text = path.map((part) => quoteIdent(part, cursor.dialect)).join('.')
  if (isStar) return { kind: 'star', text: `${text}.*`, qualifier: path[0] }
  const [name = '', qualifier] = path.reverse()
  return { kind: 'column', text, qualifier, name }
}

const readPrimary = (cursor: Cursor): Expression => {
  const start = cursor.at
  const token = cursor.peek()
  if (!token) throw new Pause('syntax')
  if (token.kind === 'number') {
    cursor.next()
    // `1_000` and MySQL's `2024_sales` aren't a number followed by an alias.
    if (cursor.peek()?.kind === 'word' && cursor.peek()?.start === token.end) throw new Pause('syntax')
    return { kind: 'number', text: token.source }
  }
  if (token.kind === 'text' || token.kind === 'variable' || cursor.sees('{')) return keep(cursor)
  if (cursor.sees('[') && cursor.dialect === 'duckdb') return keep(cursor)
  if (cursor.sees('ARRAY', '[') || (seesTypedText(cursor) && !cursor.sees('INTERVAL'))) {
    cursor.next()
    return keep(cursor, start)
  }
  if (cursor.sees('(', 'SELECT') || cursor.sees('(', 'WITH')) return keep(cursor)
  if (cursor.take('(')) {
    const [inner, ...more] = cursor.sees(')') ? [] : cursor.list(() => readExpression(cursor))
    cursor.expect(')')
    const text = `(${commaList(inner ? [inner, ...more] : [])})`
    return inner && more.length === 0 ? { kind: 'group', text, inner } : other(text)
  }
  if (cursor.take('CASE')) return readCase(cursor)
  const after = cursor.peek(1)
  const isInterval =
    RESERVED_WORDS[cursor.dialect].has('INTERVAL') ||
    after?.kind === 'text' ||
    after?.kind === 'number' ||
    after?.key === '('
  if (isInterval && cursor.take('INTERVAL')) return readInterval(cursor)
  const isValue = [...VALUE_WORDS, ...SERVER_VALUE_WORDS[cursor.dialect]].includes(token.key)
  return isValue && after?.key !== '(' ? other(cursor.next().key) : readReference(cursor)
}

const TYPE_SUFFIXES = ['PRECISION', 'VARYING', 'WITH TIME ZONE', 'WITHOUT TIME ZONE']

/** Skips casts, subscripts and collations, which stay with their operand as they were typed. */
const skipSuffix = (cursor: Cursor): boolean => {
  if (cursor.take('::')) {
    cursor.name()
    while (cursor.takeAny(...TYPE_SUFFIXES) || cursor.sees('(')) if (cursor.sees('(')) cursor.skip()
  } else if (cursor.sees('[') || cursor.take('COLLATE')) cursor.skip()
  else return cursor.takeAny('ISNULL', 'NOTNULL', 'NOT NULL') !== undefined
  return true
}

const readOperand = (cursor: Cursor): Expression => {
  const prefix = cursor.takeAny('-', '+', '~', '!', 'NOT')
  if (prefix) {
    const { text, kind } = readOperand(cursor)
    // Two hyphens in a row would open a comment.
    const signed = prefix === 'NOT' || /^[-+~!@]/.test(text) ? `${prefix} ${text}` : prefix + text
    return kind === 'number' && prefix === '-' ? { kind, text: signed } : other(signed)
  }
  const primary = readPrimary(cursor)
  const end = cursor.peek(-1)?.end
  while (skipSuffix(cursor));
  const suffix = cursor.sql.slice(end, cursor.peek(-1)?.end)
  return suffix ? other(primary.text + suffix) : primary
}

/** The operators that a criteria can begin with, the longer before the shorter. */
export const QBE_CRITERIA_OPERATORS = [
  ...wordsOf('= <> != < <= > >= LIKE ILIKE IN BETWEEN'),
  ...[
    'NOT LIKE',
    'NOT ILIKE',
    'NOT IN',
    'NOT BETWEEN',
    'IS NOT DISTINCT FROM',
    'IS DISTINCT FROM',
    'IS NOT',
    'IS',
  ],
]

const MATCHING_OPERATORS = ['GLOB', 'REGEXP', 'RLIKE', 'MATCH', 'SIMILAR TO']
const OPERATORS = [
  ...QBE_CRITERIA_OPERATORS,
  ...MATCHING_OPERATORS.flatMap((operator) => [operator, `NOT ${operator}`]),
  ...wordsOf('+ - * / % ** // ^ & | << >> == ^= !< !> <=> <-> -> ->> #> #>> @> <@ @@ ~ ~* ~~ !~ !~* !~~ =>'),
  ...['ESCAPE', 'AT TIME ZONE'],
]

const takeOperator = (cursor: Cursor): string | undefined =>
  cursor.takeAny(...OPERATORS, ...(cursor.dialect === 'mysql' ? ['DIV', 'MOD'] : ['||', '&&']))

/** All that stands between two ANDs or ORs. */
const readPredicate = (cursor: Cursor): Expression => {
  const left = readOperand(cursor)
  const operator = takeOperator(cursor)
  if (!operator) return left
  const first = readOperand(cursor)
  const rest: string[] = []
  let openBetweens = Number(operator.endsWith('BETWEEN'))
  for (;;) {
    const further = openBetweens > 0 && cursor.take('AND') ? 'AND' : takeOperator(cursor)
    if (!further) break
    openBetweens += Number(further.endsWith('BETWEEN')) - Number(further === 'AND')
    rest.push(further, readOperand(cursor).text)
  }
  if (openBetweens > 0) throw new Pause('syntax')
  const right = rest.length > 0 ? other([first.text, ...rest].join(' ')) : first
  return { kind: 'comparison', text: `${left.text} ${operator} ${right.text}`, left, operator, right }
}

const readConjunction = (cursor: Cursor): Expression => {
  const first = readPredicate(cursor)
  const parts = [first]
  while (cursor.take('AND') || (cursor.dialect === 'mysql' && cursor.take('&&')))
    parts.push(readPredicate(cursor))
  return parts.length > 1 ? { kind: 'and', text: parts.map(({ text }) => text).join(' AND '), parts } : first
}

export const readExpression = (cursor: Cursor): Expression => {
  const first = readConjunction(cursor)
  const operator = cursor.takeAny('OR', ...(cursor.dialect === 'mysql' ? ['XOR', '||'] : []))
  return operator ? { kind: 'or', text: `${first.text} ${operator} ${readExpression(cursor).text}` } : first
}

/** An entry of a select list or of a call, where a star may stand too. */
export const readListItem = (cursor: Cursor): Expression =>
  cursor.take('*') ? { kind: 'star', text: '*' } : readExpression(cursor)

/** The predicates that can be joined by AND in any order. */
export const collectAndPredicates = (expression: Expression | undefined): Expression[] => {
  if (!expression) return []
  if (expression.kind === 'and') return expression.parts.flatMap(collectAndPredicates)
  if (expression.kind === 'group' && expression.inner.kind !== 'or')
    return collectAndPredicates(expression.inner)
  // An OR gets its parentheses when it's written. MySQL's other words for OR need them here.
  const isLoose = expression.kind === 'or' && !/\bOR\b/.test(expression.text)
  return [isLoose ? other(`(${expression.text})`) : expression]
}
