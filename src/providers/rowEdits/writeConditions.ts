import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { writeShownFloat } from '@/shared/sql/mysqlValues'
import { quoteIdent } from '@/shared/sql/quoting'
import { type ColumnValueEntry, findColumn } from './columnValues'
import type { WriteValue } from './parameterizedStatement'

/**
 * The expression to compare with a shown key. Of MySQL's floats, two keys that look alike both match, so
 * neither row is changed.
 */
export const writeKeyColumn = (
  column: string,
  dialect: SqlDialect,
  tableColumns: readonly CatalogColumn[] = [],
): string => {
  const name = quoteIdent(column, dialect)
  const isRounded = dialect === 'mysql' && /^float\b/i.test(findColumn(tableColumns, column)?.dataType ?? '')
  return isRounded ? writeShownFloat(name) : name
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
