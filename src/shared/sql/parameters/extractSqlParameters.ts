import type { SqlDialect } from '@/shared/data/sqlDialect'
import { GO_LINE_RE } from '@/shared/sql/tsqlBatches'
import { wordsOf } from '@/shared/wordsOf'
import { findDeclaredVariableKeys } from './findDeclaredVariableKeys'
import { inferParameterType } from './inferParameterType'
import { lexAroundParameters, type ParameterToken, type ParamToken } from './lexSqlOutsideLiterals'
import type { SqlParameter, SqlParameterOccurrence } from './sqlParameter'

/** Allows every word that may stand before the kind. Quoted names in a DEFINER give no tokens. */
const ROUTINE_START_RE =
  /^(CREATE|ALTER) (OR (REPLACE|ALTER) )?((NON)?EDITIONABLE |TEMP |TEMPORARY |CONSTRAINT |AGGREGATE |DEFINER = (\S+ ){0,3}?)*(PROC|PROCEDURE|FUNCTION|TRIGGER|PACKAGE|TYPE BODY|EVENT)( |$)/i
const LONGEST_START = 12

/** Whether the tokens define a routine, whose "@name" and ":name" are its own. */
const isRoutineDdl = (tokens: ParameterToken[]): boolean => {
  const start = tokens.slice(0, LONGEST_START).map(({ text }) => text)
  return ROUTINE_START_RE.test(start.join(' '))
}

const isGoLine = (sql: string, token: ParameterToken): boolean => {
  if (token.kind !== 'word' || token.text.toUpperCase() !== 'GO') return false
  const lineEnd = sql.indexOf('\n', token.end)
  return GO_LINE_RE.test(sql.slice(sql.lastIndexOf('\n', token.start) + 1, lineEnd < 0 ? undefined : lineEnd))
}

/** The tokens without those of each batch that defines a routine. */
const withoutRoutines = (sql: string, tokens: ParameterToken[]): ParameterToken[] => {
  const batches: ParameterToken[][] = [[]]
  for (const token of tokens) {
    if (isGoLine(sql, token)) batches.push([token], [])
    else batches.at(-1)?.push(token)
  }
  return batches.filter((batch) => !isRoutineDdl(batch)).flat()
}

const AFTER_EXEC = new Set(
  wordsOf('SELECT INSERT UPDATE DELETE MERGE WITH DECLARE CREATE ALTER DROP BEGIN END'),
)
const OTHER_STARTS = new Set(
  wordsOf('SET IF WHILE PRINT RETURN THROW RAISERROR USE GRANT REVOKE DENY TRUNCATE'),
)

/** SQL Server runs a procedure also where its name alone begins a batch. */
const isProcedure = (first: ParameterToken | undefined, dialect: SqlDialect): boolean => {
  if (dialect !== 'tsql' || !first) return false
  const word = first.text.toUpperCase()
  // A name in brackets gives no token.
  return first.kind === 'word'
    ? !AFTER_EXEC.has(word) && !OTHER_STARTS.has(word)
    : first.kind === 'param' || word === '.'
}

const isSystemTime = ({ text }: ParameterToken) => text.toUpperCase() === 'SYSTEM_TIME'

/** The places of the parameters among the tokens, without the argument names of `EXEC p @from = @start`. */
const findParameterPlaces = (tokens: ParameterToken[], declared: Set<string>, dialect: SqlDialect) => {
  const places: { token: ParamToken; index: number; place: SqlParameterOccurrence['place'] }[] = []
  let inExec = isProcedure(tokens[0], dialect)
  tokens.forEach((token, index) => {
    if (token.text === ';') inExec = false
    else if (token.kind === 'word') {
      const word = token.text.toUpperCase()
      if (word === 'GO') inExec = isProcedure(tokens[index + 1], dialect)
      else inExec = word === 'EXEC' || word === 'EXECUTE' || (inExec && !AFTER_EXEC.has(word))
    } else if (token.kind === 'param' && !declared.has(token.text.toLowerCase())) {
      const isArgumentName = inExec && token.prefix === '@' && tokens[index + 1]?.text === '='
      // FOR SYSTEM_TIME AS OF @day, or BETWEEN @from AND @to
      const isConstant = inExec || tokens.slice(Math.max(0, index - 4), index).some(isSystemTime)
      const isAdded = tokens[index - 1]?.text === '+' || tokens[index + 1]?.text === '+'
      const place = isConstant ? 'constant' : isAdded ? 'sum' : undefined
      if (!isArgumentName) places.push({ token, index, place })
    }
  })
  return places
}

/** The "@name" and ":name" parameters that a run has to ask for, and each of their places in the text. */
export const extractSqlParameters = (
  sql: string,
  dialect: SqlDialect = 'sqlite',
): { parameters: SqlParameter[]; occurrences: SqlParameterOccurrence[] } => {
  const tokens = withoutRoutines(sql, lexAroundParameters(sql, dialect))
  const places = findParameterPlaces(tokens, findDeclaredVariableKeys(tokens, dialect), dialect)

  const byKey = new Map<string, { first: ParamToken; indices: number[] }>()
  for (const { token, index } of places) {
    const key = token.text.toLowerCase()
    const known = byKey.get(key)
    if (known) known.indices.push(index)
    else byKey.set(key, { first: token, indices: [index] })
  }
  return {
    parameters: [...byKey].map(([key, { first, indices }]) => ({
      key,
      token: first.text,
      prefix: first.prefix,
      name: first.name,
      occurrences: indices.length,
      suggestedType: inferParameterType(tokens, indices, first.name),
    })),
    occurrences: places.map(({ token: { text, start, end }, place }) => ({ token: text, start, end, place })),
  }
}
