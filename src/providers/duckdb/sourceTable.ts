import type { LoadOptions, SourceRow } from './loadRowsIntoDuckDbTable'

/** A table or a sheet as its file names it. */
export interface SourceTable extends LoadOptions, Partial<CopyRemarks> {
  name: string
  columnNames: readonly string[]
  rows: readonly SourceRow[]
}

/** Makes a text of a column that holds numbers or days otherwise. */
export interface OddWord {
  column: string
  word: string
}

interface CopyRemarks {
  /** The texts of titles, remarks and totals, which stand above and below the table and aren't part of it. */
  passedOver: string[]
  oddWords: OddWord[]
}

export interface CopiedTable extends CopyRemarks {
  name: string
}

/**
 * Reads one table after the other, so that no more than one is held at a time. A reader that can tell throws
 * `LongReadError` for a table whose values have more than `mostCharacters`.
 */
export type TableReader = (path: string, mostCharacters?: number) => AsyncIterable<SourceTable>

/** Thrown for contents that take long to read, because a small file can unpack to any size. */
export class LongReadError extends Error {}
