/** Texts that stand in a cell for content that the program doesn't carry. */

export const describeBinary = (byteLength: number): string => `<BLOB ${byteLength} bytes>`

export const isBinaryDescription = (value: unknown): boolean =>
  typeof value === 'string' && /^<BLOB \d+ bytes>$/.test(value)

/** For files that are copied into DuckDB. */
export const describeCopiedBinary = (byteLength: number): string => `<binary ${byteLength} bytes>`

/** For a field of several values or of attached files. */
export const MULTI_VALUE = '<multi-value>'

export const isPlaceholder = (value: unknown): boolean =>
  typeof value === 'string' &&
  value.startsWith('<') &&
  (value === MULTI_VALUE || /^<(?:BLOB|binary) \d+ bytes>$/.test(value))
