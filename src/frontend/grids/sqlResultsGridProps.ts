import type { ReactNode } from 'react'
import type { ResultsGridViewState } from '@/frontend/state/workbench/sql/resultsGridViewState'
import type { ExportPayload } from '@/frontend/state/workbench/workbenchState'
import type { ResultSet } from '@/shared/data/queryResult'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'

/** The shown rows and the visible columns. */
export type GridExportPayload = Pick<ExportPayload, 'columns' | 'rows' | 'totalRowCount' | 'hasUncountedRows'>

export interface SqlResultsGridProps {
  resultSet: ResultSet
  /** The left end of the toolbar: a title, the switch between results, the row limit. */
  leftToolbar: ReactNode
  resultsMaximized: boolean
  onToggleMaximize: () => void
  onVisualize?: () => void
  onExport?: (payload: GridExportPayload) => void
  /** The widths are kept under it; without one they last as long as the grid. */
  columnSizingStorageKey?: string
  /** Restored once, when the grid is made for the same columns. */
  initialViewState?: ResultsGridViewState
  onViewStateChange?: (state: ResultsGridViewState) => void
  onQueryTransformChange?: (transform: GridQueryTransform) => void
  /** The SQL has been rewritten from the last transform. */
  sqlSyncedFromGrid?: boolean
  onRerunQuery?: () => void
}
