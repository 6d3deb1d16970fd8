import type { Failure } from '@/shared/outcome'
import type { SchemaCatalog } from './schemaCatalog'
import type { SqlSafetyAnalysis } from './sqlSafetyAnalysis'
import type { TableRef } from './tableRef'
import type { SortDirection } from './tableSort'

export interface SchemaDdlRequest extends TableRef {
  operation: SchemaDdlOperation
  /** The user agreed to a change that needs confirmation. */
  confirmed?: boolean
  /** Under which the change can be cancelled while it runs. */
  queryId?: string
}

export type SchemaDdlOperation =
  | {
      kind: 'add_column'
      columnName: string
      dataType: string
      /** Absent means NOT NULL. */
      nullable?: boolean
      defaultValue?: string
    }
  | { kind: 'create_index'; indexName: string; columns: IndexColumnSpec[]; isUnique: boolean }
  | { kind: 'drop_index'; indexName: string }

export interface IndexColumnSpec {
  name: string
  /** Ascending when absent. */
  direction?: SortDirection
}

/** The result of a preview (`ok`: the change can be made) or of an apply (`ok`: it was made). */
export type SchemaDdlResult = {
  /** Empty when the change was refused before a statement was built. */
  sql: string
  /** Preview only. */
  warnings?: string[]
  requiresConfirmation?: boolean
} & (
  | {
      ok: true
      safety: SqlSafetyAnalysis
      /** Read again after the change; apply only. */
      catalog?: SchemaCatalog
    }
  | (Failure & { safety?: SqlSafetyAnalysis })
)
