/*
 * Gathers tokens into a batch until a GO line, then keeps or drops that batch as a whole, judged
 * by its first words alone. The GO tokens themselves are kept.
 */
import type { ParameterToken } from './lexSqlOutsideLiterals'

const ROUTINE_START_RE = /^(CREATE|ALTER) (OR (REPLACE|ALTER) )?(PROC|PROCEDURE|FUNCTION|TRIGGER)$/i

/** Whether the tokens define a routine, whose "@name" and ":name" are its own. */
export const isRoutineDdl = (tokens: ParameterToken[]): boolean =>
  [2, 4].some((count) => {
    // Two words cover CREATE PROC, four cover CREATE OR ALTER PROC. Joining them with single
    // spaces makes line breaks between them irrelevant.
    const start = tokens.slice(0, count)
    return (
      start.every(({ kind }) => kind === 'word') &&
      ROUTINE_START_RE.test(start.map(({ text }) => text).join(' '))
    )
  })

const GO_LINE_RE = /^\s*GO(\s+\d+)?\s*(--.*)?$/i

const isGoLine = (sql: string, token: ParameterToken): boolean => {
  if (token.kind !== 'word' || token.text.toUpperCase() !== 'GO') return false
  const lineEnd = sql.indexOf('\n', token.end)
  return GO_LINE_RE.test(sql.slice(sql.lastIndexOf('\n', token.start) + 1, lineEnd < 0 ? undefined : lineEnd))
}

/** The tokens without those of each batch that defines a routine. */
export const withoutRoutines = (sql: string, tokens: ParameterToken[]): ParameterToken[] => {
  const kept: ParameterToken[] = []
  let batch: ParameterToken[] = []
  const closeBatch = () => {
    if (!isRoutineDdl(batch)) kept.push(...batch)
    batch = []
  }
  for (const token of tokens) {
    if (isGoLine(sql, token)) {
      closeBatch()
      kept.push(token)
    } else batch.push(token)
  }
  // No GO need follow the last batch, so without this call its tokens would be lost.
  closeBatch()
  return kept
}
