import { findDrops, findRowChange, findTruncates } from '@/shared/sql/safety/losses'
import { splitStatementsFallback } from '@/shared/sql/safety/splitScript'
import { isTempTableTarget } from '@/shared/sql/safety/temporaryTables'
import type { SqlPiece } from '@/shared/sql/tokenizer/sqlPieces'
import { judgeTextOnce } from './judgeText'
import { stripSqlCommentsAndStrings } from './strippedSql'

type SafetyBadge = 'DESTRUCTIVE' | 'CAUTION'

/** What a saved query's text tells without being run. */
interface SavedQuerySafety {
  badge: SafetyBadge | undefined
  isWriteOrAdmin: boolean
}

/** Replaces a quoted name, which might hold a keyword, but keeps the mark of a temporary table. */
const writeName = ({ content }: SqlPiece): string => (/^[#@]/.test(content) ? '"#name"' : '"name"')

const TARGET = String.raw`\s+([^\s;(,]+)`
const OBJECT = 'TABLE|VIEW|INDEX|PROCEDURE|PROC|FUNCTION|TRIGGER|SCHEMA'

/** Statements that write, unless their target is temporary. */
const WRITES = [
  String.raw`ALTER\s+(?:DATABASE|${OBJECT})${TARGET}`,
  String.raw`INSERT(?:\s+INTO)?${TARGET}`,
  String.raw`CREATE(?:\s+OR\s+(?:REPLACE|ALTER))?(?:\s+(?:TEMP|TEMPORARY|UNIQUE))?\s+(?:${OBJECT})(?:\s+IF\s+NOT\s+EXISTS)?${TARGET}`,
  String.raw`(?:MERGE|EXEC|EXECUTE|CALL|GRANT|REVOKE)\b`,
].map((pattern) => new RegExp(`^${pattern}`, 'i'))

/** A DELETE, UPDATE, INSERT or MERGE inside or behind a WITH list counts as a statement of its own. */
const splitAtWrites = (statement: string): string[] =>
  /^WITH\b/i.test(statement) ? statement.split(/[()]\s*(?=(?:DELETE|UPDATE|INSERT|MERGE)\s)/i) : [statement]

const judgeStatement = (statement: string): SafetyBadge | undefined => {
  const changes = /^MERGE\b/i.test(statement)
    ? []
    : [findRowChange(statement, 'DELETE'), findRowChange(statement, 'UPDATE')]
  const takesAllRows = changes.includes('missing') || changes.includes('tautological')
  if (takesAllRows || findDrops(statement).length > 0 || findTruncates(statement).length > 0)
    return 'DESTRUCTIVE'
  const writes = WRITES.map((pattern) => pattern.exec(statement)).some(
    (match) => match && !isTempTableTarget(match[1] ?? ''),
  )
  return writes || changes.includes('selective') ? 'CAUTION' : undefined
}

export const classifySavedQuerySafety = judgeTextOnce((sql, dialect): SavedQuerySafety => {
  const outline = stripSqlCommentsAndStrings(sql, dialect, writeName)
  const badges = splitStatementsFallback(outline).flatMap(splitAtWrites).map(judgeStatement)
  const badge = badges.includes('DESTRUCTIVE') ? 'DESTRUCTIVE' : badges.find(Boolean)
  return { badge, isWriteOrAdmin: badge !== undefined }
})
