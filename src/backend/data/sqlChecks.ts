/*
 * Ties the name of each check to its function and its verdict. A worker thread can be sent a name
 * but no function, so both sides look the check up here.
 */
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'

export interface Verdicts {
  safety: SqlSafetyAnalysis
  readOnly: ReadOnlyCheck
}

export const sqlChecks: { [Name in keyof Verdicts]: (sql: string, dialect: SqlDialect) => Verdicts[Name] } = {
  safety: analyzeSqlSafety,
  readOnly: isReadOnlySelectSql,
}
