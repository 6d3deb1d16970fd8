import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { TranslateValue } from '@/providers/rowEdits/serverValues'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import type { SqliteConnection } from './sqliteConnection'

/**
 * The results show an infinity as a word, and the engine would store that word. In a column of numbers, a
 * number that is too large becomes an infinity.
 */
export const writeInfinity = (value: unknown, type: string | undefined): string | undefined =>
  typeof value === 'string' && /^\s*[+-]?Infinity\s*$/.test(value) && isNumericSqlType(type)
    ? value.trim().replace('Infinity', '9e999')
    : undefined

export const translateInfinities =
  (getActive: (connectionId: string) => SqliteConnection): TranslateValue =>
  (value, columnName, { connectionId, schema, tableName }) => {
    const table = findCatalogTable(getActive(connectionId).tables, schema, tableName)
    const type = table?.columns.find(({ name }) => name === columnName)?.dataType
    return writeInfinity(value, type) ?? value
  }
