/** One key for the names of a schema, its table and a column. A dot could be part of each of them. */
export const toNameKey = (...names: string[]): string => names.join('\0')
