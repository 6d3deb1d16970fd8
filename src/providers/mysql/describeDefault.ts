import { formatSqlStringLiteral } from '@/shared/sql/literals'
import type { ColumnRow } from './catalogRows'

type Default = Pick<ColumnRow, 'COLUMN_DEFAULT' | 'COLUMN_TYPE' | 'EXTRA' | 'IS_MARIADB'>

const NOW = /^CURRENT_TIMESTAMP/i
const NUMBER = /^-?\d+(\.\d+)?$/

/** A column's default as SQL. MariaDB tells it so; MySQL tells the bare text and marks expressions. */
export const describeDefault = ({
  COLUMN_DEFAULT: text,
  COLUMN_TYPE: type,
  EXTRA: extra,
  IS_MARIADB,
}: Default): string | null => {
  if (text === null) return null
  if (IS_MARIADB) return text === 'NULL' ? null : text
  if (/\bDEFAULT_GENERATED\b/.test(extra)) return NOW.test(text) ? text : `(${text})`
  const isTime = /^(datetime|timestamp)/.test(type) && NOW.test(text)
  return isTime || type.startsWith('bit') || NUMBER.test(text) ? text : formatSqlStringLiteral(text, 'mysql')
}
