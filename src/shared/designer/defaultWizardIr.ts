/*
 * Gives an empty query graph for a dialect, with new lists on each call, and one constant blank
 * graph for SQLite.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import type { QueryGraphIr } from './queryGraphIr'

export const blankWizardIr = (dialect: SqlDialect): QueryGraphIr => ({
  dialect,
  tables: [],
  joins: [],
  columns: [],
  limit: DEFAULT_ROW_LIMIT,
  visualSync: 'active',
})

export const DEFAULT_WIZARD_IR: QueryGraphIr = blankWizardIr('sqlite')
