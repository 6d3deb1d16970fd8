import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { ResultSet } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** What the studio offers to chart. */
export type StudioSource =
  | { kind: 'table'; table: CatalogTable }
  | { kind: 'savedQuery'; query: SavedQuery }
  /** Rows that a SQL tab shows. */
  | { kind: 'result'; tab: SqlTab; resultSet: ResultSet }
