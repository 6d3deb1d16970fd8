import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { findColumn } from './columnValues'

/** Where the servers' error texts name a column; tried in this order. */
const COLUMN_PATTERNS = [
  /cannot insert the value NULL into column ['"]([^'"]+)['"]/i,
  /\bcolumn ['"]([^'"]+)['"]/i,
  /null value in column ["']([^"']+)["']/i,
  /\bKey \("?([^,\s)"]+)"?\)=/i,
  /\b(?:column|field) ['"`]([^'"`]+)['"`]/i,
  /constraint failed:\s*(?:[\w"`[\] ]+\.)?(\w+)/i,
  /cannot insert NULL into \([^)]*"([^"]+)"\)/i,
]

/** The column that a failed insert's error names, in the catalog's spelling when that is known. */
export const extractFailedColumnFromError = (
  errorText: string,
  tableColumns: readonly CatalogColumn[] = [],
): string | undefined => {
  for (const pattern of COLUMN_PATTERNS) {
    const name = pattern.exec(errorText)?.[1]?.trim()
    if (!name) continue
    if (!tableColumns.length) return name
    const column = findColumn(tableColumns, name)
    if (column) return column.name
  }
}
