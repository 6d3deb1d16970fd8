import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { TableSortSpec } from '@/shared/data/tableSort'

/** A table's last page with its settings, kept while its tab is open. */
export interface TableGridSession {
  table: CatalogTable
  result: QueryResult | null
  /** Rows on a page; 0 means all. */
  limit: number
  /** Counts from 1; always the page of the rows held. */
  page: number
  sortBy: TableSortSpec[]
  globalFilter: string
  loading: boolean
  error: string | null
  /** What the user has typed into the page and not saved yet. */
  unsaved: UnsavedRowChanges
  /** The rows are to be read anew, and stay until others can take their place. */
  isOutdated?: boolean
  /** A cell or a question is open in it, and other rows wait. */
  isOpen?: boolean
  /** The staged edits that are on their way to the database. */
  saving?: { edits: StagedCellEdit[]; done: Promise<unknown> }
  draftFailure?: DraftFailure
}

/** Why the new row isn't inserted. The next key removes the message, a changed cell its column's mark. */
interface DraftFailure {
  message?: string
  columns: string[]
}

export interface UnsavedRowChanges {
  /** In the order in which each cell was first changed, at most one for each cell. */
  cellEdits: StagedCellEdit[]
  draftRow: DraftRow
  /** New rows that leave their place to the next one. */
  sentRows?: SentRow[]
}

/** On its way to the database, or refused and waiting until the new row is empty. */
export interface SentRow {
  draftRow: DraftRow
  done: Promise<unknown>
  failure?: DraftFailure
}

export interface StagedCellEdit {
  /** Among the rows as loaded. */
  rowIndex: number
  primaryKey: RowValues
  column: string
  oldValue: CellValue
  newValue: CellValue
  doubt?: TypedDoubt
}

/** A typed text that holds the saving until it is accepted, corrected or given up. */
export interface TypedDoubt {
  typed: string
  message: string
  /** Of a text that may mean two numbers: the one that is saved if the user agrees. Any other text is refused. */
  meaning?: string
}

export const isRefused = ({ doubt }: Pick<StagedCellEdit, 'doubt'>): boolean =>
  doubt !== undefined && doubt.meaning === undefined

export type DraftCellState = { mode: 'null' } | { mode: 'value'; raw: string }

/** The new row's cells by column name; one without an entry is left to the database. */
export type DraftRow = Record<string, DraftCellState>

export const hasDraftRow = ({ draftRow, sentRows = [] }: UnsavedRowChanges): boolean =>
  Object.keys(draftRow).length + sentRows.length > 0

/** What is on its way to the database can't be taken back any more. */
export const isSending = ({ saving, unsaved }: Pick<TableGridSession, 'saving' | 'unsaved'>): boolean =>
  Boolean(saving ?? unsaved.sentRows?.some(({ failure }) => !failure))

export const NO_UNSAVED_CHANGES: UnsavedRowChanges = { cellEdits: [], draftRow: {} }

/** A cell to change in the loaded page, which saves a new request. */
export interface GridCellPatch {
  rowIndex: number
  column: string
  value: CellValue
}
