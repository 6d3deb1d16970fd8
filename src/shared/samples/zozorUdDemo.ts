/*
 * Defines a demo that joins a SQLite table, an Excel sheet and a CSV file in one federated query.
 * The aliases tie it together: they name the sources, serve as table names in the SQL and are what
 * the demo is recognized by. The first saved form of the query is derived from the current one by
 * removing the quarter condition.
 */
import type { FederationTableSource } from '@/shared/federation/federationSource'
import { FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import type { SavedSandboxSource } from '@/shared/federation/savedSandbox'
import { ZOZORUD_CONNECTION_ID, ZOZORUD_CSV_CONNECTION_ID, ZOZORUD_EXCEL_CONNECTION_ID } from './zozorUdIds'

export const SAMPLE_FEDERATION_SANDBOX_ID = 'sample-salesdb-sandbox'

export const ZOZORUD_DEMO_ALIASES = {
  orders: 'zozorud_orders',
  targets: 'q4_regional_targets',
  regions: 'regions_lookup',
} as const

const { orders, targets, regions } = ZOZORUD_DEMO_ALIASES

/**
 * `as const` keeps the engine names as literals, which the declared type needs.
 */
export const ZOZORUD_DEMO_SOURCES: (SavedSandboxSource & { source: FederationTableSource })[] = (
  [
    [orders, 'ZozorUD (Sample)', 'sqlite', ZOZORUD_CONNECTION_ID, 'Orders'],
    [targets, 'Q4_Targets.xlsx (Sample)', 'excel', ZOZORUD_EXCEL_CONNECTION_ID, 'RegionalTargets'],
    [regions, 'regions.csv (Sample)', 'csv', ZOZORUD_CSV_CONNECTION_ID, 'regions'],
  ] as const
).map(([alias, connectionName, engineType, connectionId, tableName]) => ({
  alias,
  rowBudget: FEDERATION_DEFAULTS.DEFAULT_ROW_BUDGET,
  source: { connectionId, kind: 'table', schemaName: 'main', tableName },
  connectionName,
  engineType,
  environment: 'local',
}))

/**
 * Compares aliases alone and ignores additional sources; a list lacking one of the three gives
 * false.
 */
export const hasZozorUdFederationDemoSources = (sources: readonly { alias: string }[]): boolean =>
  ZOZORUD_DEMO_SOURCES.every((wanted) => sources.some(({ alias }) => alias === wanted.alias))

/**
 * The closing line break belongs to the condition, so removing it takes out a whole line and
 * leaves `GROUP BY` on its own.
 */
const IN_TARGET_QUARTER = `  AND t."Quarter" = '2025-Q4' AND o."OrderDate" BETWEEN '2025-10-01' AND '2025-12-31'
`

/**
 * The inner joins drop a region that any of the sources lacks. `NULLIF` turns a target of 0 into
 * null, so the percentage is null instead of a division by zero; revenue of 50,000 against 40,000
 * gives 125.0.
 */
export const ZOZORUD_DEMO_JOIN_SQL = `-- Cross-Source Federation Sandbox: ZozorUD (SQLite) + Q4_Targets (Excel) + regions (CSV)
SELECT
  r."Region" AS Region,
  r."RegionalDirector" AS RegionalDirector,
  r."Currency" AS Currency,
  COUNT(o."OrderID") AS ActualOrders,
  t."TargetOrders" AS TargetOrders,
  ROUND(SUM(o."TotalAmount"), 2) AS ActualRevenue,
  t."TargetRevenue" AS TargetRevenue,
  ROUND(SUM(o."TotalAmount") - t."TargetRevenue", 2) AS VarianceToTarget,
  ROUND(SUM(o."TotalAmount") * 100.0 / NULLIF(t."TargetRevenue", 0), 1) AS TargetAttainmentPct
FROM "${orders}" AS o
INNER JOIN "${targets}" AS t ON o."Region" = t."Region"
INNER JOIN "${regions}" AS r ON o."Region" = r."Region"
WHERE o."Status" <> 'Cancelled'
${IN_TARGET_QUARTER}GROUP BY r."Region", r."RegionalDirector", r."Currency", t."TargetOrders", t."TargetRevenue"
ORDER BY ActualRevenue DESC;`

/** As it was first saved: it set the orders of all years against the targets of one quarter. */
export const FIRST_DEMO_JOIN_SQL = ZOZORUD_DEMO_JOIN_SQL.replace(IN_TARGET_QUARTER, '')
