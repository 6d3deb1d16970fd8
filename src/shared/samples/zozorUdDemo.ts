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

export const hasZozorUdFederationDemoSources = (sources: readonly { alias: string }[]): boolean =>
  ZOZORUD_DEMO_SOURCES.every((wanted) => sources.some(({ alias }) => alias === wanted.alias))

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
GROUP BY r."Region", r."RegionalDirector", r."Currency", t."TargetOrders", t."TargetRevenue"
ORDER BY ActualRevenue DESC;`
