import { GO_LINE_RE } from '@/shared/sql/tsqlBatches'
import type { ParameterToken } from './lexSqlOutsideLiterals'

const ROUTINE_START_RE = /^(CREATE|ALTER) (OR (REPLACE|ALTER) )?(PROC|PROCEDURE|FUNCTION|TRIGGER)$/i

/** Whether the tokens define a routine, whose "@name" and ":name" are its own. */
const isRoutineDdl = (tokens: ParameterToken[]): boolean =>
  [2, 4].some((count) => {
    const start = tokens.slice(0, count)
    return (
      start.every(({ kind }) => kind === 'word') &&
      ROUTINE_START_RE.test(start.map(({ text }) => text).join(' '))
    )
  })

const isGoLine = (sql: string, token: ParameterToken): boolean => {
  if (token.kind !== 'word' || token.text.toUpperCase() !== 'GO') return false
  const lineEnd = sql.indexOf('\n', token.end)
  return GO_LINE_RE.test(sql.slice(sql.lastIndexOf('\n', token.start) + 1, lineEnd < 0 ? undefined : lineEnd))
}

/** The tokens without those of each batch that defines a routine. */
export const withoutRoutines = (sql: string, tokens: ParameterToken[]): ParameterToken[] => {
  const batches: ParameterToken[][] = [[]]
  for (const token of tokens) {
    if (isGoLine(sql, token)) batches.push([token], [])
    else batches.at(-1)?.push(token)
  }
  return batches.filter((batch) => !isRoutineDdl(batch)).flat()
}
