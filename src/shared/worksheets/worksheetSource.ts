import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { TableSortSpec } from '@/shared/data/tableSort'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import type { Failure } from '@/shared/outcome'

/** What a grid showed of the source's rows when they became a worksheet. A refresh takes in no others. */
export interface ShownPart {
  shown?: GridQueryTransform
  hiddenColumns?: string[]
}

export interface WorksheetTableSource extends ShownPart {
  sourceKind: 'table'
  schema?: string
  tableName: string
  sortBy?: TableSortSpec[]
}

/** "brackwell": the SQL comes from the visual query builder. */
export interface WorksheetQuerySource extends ShownPart {
  sourceKind: 'sql' | 'brackwell'
  /** Absent when the rows were taken after the editor's text had been cleared; they can't be read again. */
  sql?: string
  savedQueryId?: string
}

/** A sheet's own `SourceRangeBinding` serves as the request that refreshes it. */
export type WorksheetSourceRequest = {
  /** Of a profile or a federation session. */
  connectionId: string
  /** 10,000 when absent. */
  maxRows?: number
} & (WorksheetTableSource | WorksheetQuerySource)

export type WorksheetSourceColumn = Pick<ResultColumn, 'name' | 'dataType'>

export type WorksheetSourceResult =
  | {
      ok: true
      columns: WorksheetSourceColumn[]
      rows: RowValues[]
      /** The columns that tell a table's rows apart; absent without a primary key. */
      key?: string[]
      /** The source holds more rows than these. */
      truncated: boolean
      totalAvailableRows?: number
    }
  | (Failure & { columns: []; rows: []; truncated: false })
