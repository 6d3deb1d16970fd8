import type { CatalogForeignKey, CatalogTable } from '@/shared/data/schemaCatalog'

/** Two columns of one key. Its name doesn't tell: SQLite has none. */
const belongTogether = (a: CatalogForeignKey, b: CatalogForeignKey): boolean =>
  a.referencedTable === b.referencedTable &&
  a.referencedSchema === b.referencedSchema &&
  a.referencedColumn !== b.referencedColumn

/** The referencing columns that no index begins with, alone or with others of their key: joins read the whole table. */
export const findUnindexedFkColumns = ({
  columns,
  foreignKeys,
  indexes,
}: Pick<CatalogTable, 'columns' | 'foreignKeys' | 'indexes'>): string[] => {
  const seen = new Set<string>()
  // SQLite lists no index for a key that is the row id: the table itself is ordered by it.
  const [onlyKey, secondKey] = columns.filter(({ isPrimaryKey }) => isPrimaryKey)
  if (onlyKey && !secondKey) seen.add(onlyKey.name.toLowerCase())
  const keyed = foreignKeys.map((key) => ({ ...key, name: key.column.toLowerCase() }))
  return keyed.flatMap((key) => {
    const partners = keyed.filter((other) => belongTogether(key, other)).map(({ name }) => name)
    const isIndexed = indexes.some((index) => {
      const names = index.columns.map((name) => name.toLowerCase())
      return names.find((name) => !partners.includes(name)) === key.name
    })
    if (isIndexed || seen.has(key.name)) return []
    seen.add(key.name)
    return [key.column]
  })
}
