import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** The referencing columns that no index begins with: joins over them read the whole table. */
export const findUnindexedFkColumns = ({
  columns,
  foreignKeys,
  indexes,
}: Pick<CatalogTable, 'columns' | 'foreignKeys' | 'indexes'>): string[] => {
  const seen = new Set(indexes.map((index) => index.columns[0]?.toLowerCase()))
  // SQLite lists no index for a key that is the row id: the table itself is ordered by it.
  const [onlyKey, secondKey] = columns.filter(({ isPrimaryKey }) => isPrimaryKey)
  if (onlyKey && !secondKey) seen.add(onlyKey.name.toLowerCase())
  return foreignKeys.flatMap(({ column }) => {
    const key = column.toLowerCase()
    if (seen.has(key)) return []
    seen.add(key)
    return [column]
  })
}
