import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { quoteIdent } from '@/shared/sql/quoting'
import { type ColumnValueEntry, findColumn } from './columnValues'
import type { WriteValue } from './parameterizedStatement'

/**
 * What a shown key is compared with. MySQL shows a float rounded to six digits, which the stored one doesn't equal.
 * Compared as they are shown, two keys that look alike both match, and so neither row is changed.
 */
export const writeKeyColumn = (
  column: string,
  dialect: SqlDialect,
  tableColumns: readonly CatalogColumn[] = [],
): string => {
  const name = quoteIdent(column, dialect)
  const isRounded = dialect === 'mysql' && /^float\b/i.test(findColumn(tableColumns, column)?.dataType ?? '')
  return isRounded ? `CAST(${name} AS CHAR) + 0` : name
}

/** `column = value AND …` over the entries. */
export const writeConditions = (
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  write: WriteValue,
  tableColumns?: readonly CatalogColumn[],
): string =>
  entries
    .map(
      ({ column, value }, index) =>
        `${writeKeyColumn(column, dialect, tableColumns)} = ${write(value, `p${index}`, column)}`,
    )
    .join(' AND ')
