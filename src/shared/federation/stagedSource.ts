import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { FederationSource } from './federationSource'

export type StagedColumn = Pick<CatalogColumn, 'name' | 'dataType' | 'nullable' | 'isPrimaryKey'>

/** Rows of another connection, copied into a federation session under a short SQL name. */
export type StagedSource = FederationSource & {
  id: string
  /** The table's name in the session's SQL. */
  alias: string
  connectionName: string
  engineType: DataSourceType
  environment: EnvironmentTag
  rowCount: number
  columnCount: number
  /** The most rows that were to be copied. */
  rowBudget: number
  /** The source held more rows than the budget. */
  truncated: boolean
  loadedAt: string
  columns: StagedColumn[]
}
