import type { SqlDialect } from '@/shared/data/sqlDialect'
import { quoteIdent } from '@/shared/sql/quoting'
import type { ColumnValueEntry } from './columnValues'
import type { WriteValue } from './parameterizedStatement'

/** `column = value AND …` over the entries. */
export const writeConditions = (
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  write: WriteValue,
): string =>
  entries
    .map(
      ({ column, value }, index) => `${quoteIdent(column, dialect)} = ${write(value, `p${index}`, column)}`,
    )
    .join(' AND ')
