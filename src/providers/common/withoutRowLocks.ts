import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isTopLevelWord, isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

const LOCK =
  /^FOR\s+(?:NO\s+KEY\s+UPDATE|KEY\s+SHARE|UPDATE|SHARE)\b(?:\s+OF\s+[^\s,;]+(?:\s*,\s*[^\s,;]+)*)?(?:\s+(?:NOWAIT|SKIP\s+LOCKED|WAIT\s+\d+)\b)?/i

/** A reader has no use for the locks that a query asks for, and a read-only transaction refuses them. */
export const withoutRowLocks = (sql: string, dialect: SqlDialect): string => {
  const lock = tokenizeSql(sql, dialect).find(
    (token, index, tokens) =>
      isTopLevelWord(token, 'FOR') && isWord(tokens[index + 1], 'UPDATE', 'SHARE', 'NO', 'KEY'),
  )
  return lock ? sql.slice(0, lock.start) + sql.slice(lock.start).replace(LOCK, '') : sql
}
