import type { CatalogTable } from '@/shared/data/schemaCatalog'

/** The referencing columns that no index begins with: joins over them read the whole table. */
export const findUnindexedFkColumns = ({
  foreignKeys,
  indexes,
}: Pick<CatalogTable, 'foreignKeys' | 'indexes'>): string[] => {
  const seen = new Set(indexes.map(({ columns }) => columns[0]?.toLowerCase()))
  return foreignKeys.flatMap(({ column }) => {
    const key = column.toLowerCase()
    if (seen.has(key)) return []
    seen.add(key)
    return [column]
  })
}
