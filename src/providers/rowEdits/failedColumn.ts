import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { findColumn } from './columnValues'

/** Where the servers' error texts name a column; tried in this order. */
const COLUMN_PATTERNS = [
  /cannot insert the value NULL into column ['"]([^'"]+)['"]/i,
  /\bcolumn ['"]([^'"]+)['"]/i,
  /null value in column ["']([^"']+)["']/i,
  /(?:\bKey |^Detail: [^(]*)\("?([^,\s)"]+)"?\)=/im,
  /\b(?:column|field) (?:`[^`]+`\.)*['"`]([^'"`]+)['"`]/i,
  /constraint failed:\s*(?:[\w"`[\] ]+\.)?(\w+)/i,
  /(?:cannot insert NULL into |ORA-01400\b[^(]*)\([^)]*"([^"]+)"\)/i,
  // An index without a name of its own is called like its column.
  /\bfor key '(?:[^'.]+\.)?([^'.]+)'/i,
]

/** The numbers of errors that quote a column and its table, and little else, in whatever language the server speaks. */
const QUOTES_COLUMN =
  /\[(?:Msg (?:515|2628)|Code (?:23502|ER_(?:BAD_NULL_ERROR|NO_DEFAULT_FOR_FIELD|DATA_TOO_LONG|WARN_DATA_OUT_OF_RANGE)))\b/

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
  if (!QUOTES_COLUMN.test(errorText)) return undefined
  const quoted = errorText.split(/['"«»„“”]/).flatMap((piece) => findColumn(tableColumns, piece) ?? [])
  return quoted[0]?.name
}
