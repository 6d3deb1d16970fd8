/**
 * A database value as plain JSON. Integers beyond 2^53 − 1 arrive as decimal text, days as "2031-11-30", date-times
 * as ISO-8601 text in UTC, binary values as "<BLOB n bytes>".
 */
export type CellValue = null | boolean | number | string | CellValue[] | { [key: string]: CellValue }

/** Values by column name. */
export type RowValues = Record<string, CellValue>
