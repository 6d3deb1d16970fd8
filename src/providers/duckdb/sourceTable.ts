import type { SourceRow } from './loadRowsIntoDuckDbTable'

/** A table or a sheet as its file names it. */
export interface SourceTable {
  name: string
  columnNames: readonly string[]
  rows: readonly SourceRow[]
}

/** Reads one table after the other, so that no more than one is held at a time. */
export type TableReader = (path: string) => AsyncIterable<SourceTable>
