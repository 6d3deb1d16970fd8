/** The shortest limit among the sources. */
const MAX_LENGTH = 63

const sanitizeIndexNameSegment = (raw: string): string =>
  raw
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_+|_+$/g, '')

/** A plain name in every dialect, such as `idx_orders_customer_id`. */
export const suggestIndexName = (tableName: string, columns: readonly string[], isUnique = false): string => {
  const columnParts = columns.map(sanitizeIndexNameSegment).filter(Boolean)
  return [
    isUnique ? 'uq' : 'idx',
    sanitizeIndexNameSegment(tableName) || 'table',
    ...(columnParts.length > 0 ? columnParts : ['col']),
  ]
    .join('_')
    .slice(0, MAX_LENGTH)
    .replace(/_+$/, '')
}
