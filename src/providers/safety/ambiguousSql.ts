import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlPiece } from '@/shared/sql/tokenizer/sqlPieces'

/** A text with backslashes goes on in the next text, after a line break, and by the same rules. */
const continuesEscapedText = (pieces: SqlPiece[], index: number): boolean => {
  if (!/^e'/i.test(pieces[index]?.source ?? '')) return false
  let next = index + 1
  while (pieces[next]?.kind === 'comment' || pieces[next]?.source.trim() === '') next++
  return pieces[next]?.source.startsWith("'") === true
}

const isAmbiguousComment = (source: string, dialect: SqlDialect): boolean => {
  // An exclamation mark makes the comment code that runs. The quotes in a hint may go on after its end.
  if (dialect === 'mysql') return /^\/\*(?:M?!|\+.*["'`])/s.test(source)
  const endsUnseen = dialect === 'tsql' || dialect === 'oracle'
  return endsUnseen && source.startsWith('--') && /\r./s.test(source)
}

/**
 * Whether servers or their versions read a text in different ways, so that something may run which looks
 * like a comment or a value. Nobody writes such a query for an honest reason.
 */
export const isAmbiguousSql = (pieces: SqlPiece[], dialect: SqlDialect): boolean =>
  pieces.some(({ kind, source }, index) => {
    if (kind === 'comment') return isAmbiguousComment(source, dialect)
    if (dialect !== 'postgres' && dialect !== 'duckdb') return false
    if (kind === 'name')
      return /(?:^|\W)u&$/i.test(`${pieces[index - 2]?.source}${pieces[index - 1]?.source}`)
    if (kind !== 'text') return false
    return continuesEscapedText(pieces, index) || /^\$[^$]*[^\p{L}\p{N}_$][^$]*\$/u.test(source)
  })
