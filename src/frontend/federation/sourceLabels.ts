/*
 * Turns engine types, environments, table names and row budgets into the short texts shown for
 * sandbox sources.
 */
import { ENGINE_LABELS } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import { formatCount } from '@/shared/counts'
import type { DataSourceType } from '@/shared/data/dataSourceType'

/** On a query that runs in a sandbox, whatever connection is open. */
export const SANDBOX_DIALECT_LABEL = 'Cross-Source · DuckDB'

/** "SQLite · Local" */
export const formatOrigin = (type: DataSourceType, environment?: EnvironmentTag): string =>
  `${ENGINE_LABELS[type]} · ${getEnvironmentStyle(environment).label}`

/**
 * A missing, empty or `main` schema is left out, so "main" and "orders" give "orders", but "sales"
 * and "orders" give "sales.orders". Nothing is quoted, so the result suits display and not SQL.
 */
export const formatTableName = (schema: string | undefined, name: string): string =>
  schema && schema !== 'main' ? `${schema}.${name}` : name

/** "50k", but "1,500" */
export const formatCompactBudget = (rows: number): string =>
  rows >= 1000 && rows % 1000 === 0 ? `${rows / 1000}k` : formatCount(rows)
