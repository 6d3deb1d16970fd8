import type { LoadOptions, SourceRow } from './loadRowsIntoDuckDbTable'

/** A table or a sheet as its file names it. */
export interface SourceTable extends LoadOptions {
  name: string
  columnNames: readonly string[]
  rows: readonly SourceRow[]
  /** See `CopiedTable`. */
  linesAbove?: string[]
}

export interface CopiedTable {
  name: string
  /** The texts of a title and remarks, which stood above the table and aren't part of it. */
  linesAbove: string[]
}

/**
 * Reads one table after the other, so that no more than one is held at a time. A reader that can tell throws
 * `LongReadError` for a table whose values have more than `mostCharacters`.
 */
export type TableReader = (path: string, mostCharacters?: number) => AsyncIterable<SourceTable>

/** Thrown for contents that take long to read, because a small file can unpack to any size. */
export class LongReadError extends Error {}
