import type { TranslateValue } from '@/providers/rowEdits/serverValues'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import type { SqliteActiveConnection } from './activeConnection'

/**
 * The results show an infinity as a word, which the engine would store as one. In a column of numbers it makes an
 * infinity of a number that is too large.
 */
export const translateInfinities =
  (getActive: (connectionId: string) => SqliteActiveConnection): TranslateValue =>
  (value, columnName, { connectionId, tableName }) => {
    if (typeof value !== 'string' || !/^\s*[+-]?Infinity\s*$/.test(value)) return value
    const type = getActive(connectionId)
      .db.prepare<[string, string], string>('SELECT type FROM pragma_table_info(?) WHERE name = ?')
      .pluck()
      .get(tableName, columnName)
    return isNumericSqlType(type) ? value.trim().replace('Infinity', '9e999') : value
  }
