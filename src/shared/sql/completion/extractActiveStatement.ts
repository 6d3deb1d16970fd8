import type { SqlDialect } from '@/shared/data/sqlDialect'
import { enclosedSpanAt, isInsideSpan } from './enclosedSpan'

/** The statement under the cursor. */
export interface ActiveStatementSlice {
  /** As written between its separators. */
  text: string
  startOffset: number
  /** The cursor's place in `text`. */
  localCursor: number
  inCommentOrString: boolean
}

const GO_LINE = /[ \t]*GO[ \t]*(?:--[^\n]*)?(?:\r?\n|$)/iy

/** The place behind the separator that starts here, if one does. */
const separatorEnd = (sql: string, at: number, dialect: SqlDialect): number | undefined => {
  if (sql[at] === ';') return at + 1
  if (dialect !== 'tsql' || (at > 0 && sql[at - 1] !== '\n')) return undefined
  GO_LINE.lastIndex = at
  return GO_LINE.test(sql) ? GO_LINE.lastIndex : undefined
}

export const extractActiveStatement = (
  sql: string,
  cursorOffset: number,
  dialect: SqlDialect,
): ActiveStatementSlice => {
  const cursor = Math.min(Math.max(cursorOffset, 0), sql.length)
  let start = 0
  let end = sql.length
  let inCommentOrString = false

  for (let at = 0; at < sql.length; ) {
    const span = enclosedSpanAt(sql, at, dialect)
    if (span) {
      if (span.kind !== 'ident' && isInsideSpan(cursor, span)) inCommentOrString = true
      at = span.end
      continue
    }
    const behind = separatorEnd(sql, at, dialect)
    if (behind !== undefined && at >= cursor) {
      end = at
      break
    }
    // A GO line with the cursor in it is still being typed.
    if (behind !== undefined && behind <= cursor) start = at = behind
    else at++
  }
  return { text: sql.slice(start, end), startOffset: start, localCursor: cursor - start, inCommentOrString }
}
