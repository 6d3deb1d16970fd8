import { GEOMETRY_TYPES, writeGeometry } from '@/providers/common/mysqlGeometry'
import { formatSqlLiteralForPreview } from '@/providers/common/previewLiteral'
import { writeInfinity } from '@/providers/sqlite/infinities'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isPlaceholder } from '@/shared/data/placeholders'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { ExportColumn, InsertTarget } from '@/shared/exports/resultsExport'
import { cellReader } from '@/shared/grid/rows/cellText'
import { formatQualifiedTable, hasOneSchema, quoteIdent } from '@/shared/sql/quoting'

type ValueWriter = (value: CellValue | undefined) => string

/** The script may run on any server, so it's written in standard SQL. This dialect follows the standard. */
const STANDARD = 'postgres'

const createStandardWriter =
  ({ dataType }: ExportColumn, isSqlite: boolean): ValueWriter =>
  (value) =>
    (isSqlite ? writeInfinity(value, dataType) : undefined) ?? formatSqlLiteralForPreview(value, STANDARD)

const SHOWN_DATE = /^(\d{4}-\d\d-\d\d)T(\d\d:\d\d:\d\d)(?:\.000|(\.\d+))Z$/

/** MySQL's own client would drop or refuse these characters in a script. */
const MYSQL_ESCAPES = [
  ['\0', '\\0'],
  ['\r', '\\r'],
  ['\x1a', '\\Z'],
] as const

const createMysqlWriter = ({ dataType }: ExportColumn): ValueWriter => {
  const type = dataType.toLowerCase().replace(/\W.*/, '')
  return (value) => {
    if (typeof value !== 'string') return formatSqlLiteralForPreview(value, 'mysql')
    // In quotes, the digits would be stored as characters.
    if (type === 'bit' && /^\d+$/.test(value)) return value
    const shape = GEOMETRY_TYPES.includes(type) ? writeGeometry(value) : undefined
    if (shape) return shape
    const text = type === 'datetime' || type === 'timestamp' ? value.replace(SHOWN_DATE, '$1 $2$3') : value
    const literal = formatSqlLiteralForPreview(text, 'mysql')
    return MYSQL_ESCAPES.reduce((text, [sign, written]) => text.replaceAll(sign, written), literal)
  }
}

/** As in the server's own dumps: every row arrives as it was, zeros and empty days included, and in any order. */
const MYSQL_SETTINGS = Object.entries({
  character_set_client: "'utf8mb4'",
  collation_connection: "'utf8mb4_general_ci'",
  sql_mode: "'NO_AUTO_VALUE_ON_ZERO,STRICT_TRANS_TABLES'",
  time_zone: "'+00:00'",
  foreign_key_checks: '0',
})
const MYSQL_START = MYSQL_SETTINGS.map(([name, value]) => `@old_${name} = @@${name}, ${name} = ${value}`)
const MYSQL_END = MYSQL_SETTINGS.map(([name]) => `${name} = @old_${name}`)

/** One INSERT for each row. A dotted table name is one name. MySQL can't run the standard, and gets its own. */
export function* buildSqlStatements(
  { tableSchema, tableName, computedColumns = [], hasAlwaysIdentity }: InsertTarget,
  given: readonly ExportColumn[],
  rows: readonly RowValues[],
  sourceDialect?: SqlDialect,
): Generator<string> {
  const dialect = sourceDialect === 'mysql' ? 'mysql' : STANDARD
  const columns = given.filter(({ name }) => !computedColumns.includes(name))
  const names = columns.map(({ name }) => quoteIdent(name, dialect)).join(', ')
  // In a file's only schema, a table goes by its name alone. MySQL's schema is a database, and the script may fill another.
  const isAlone = dialect === 'mysql' || (sourceDialect && hasOneSchema(sourceDialect))
  const schema = isAlone ? undefined : tableSchema
  const table = formatQualifiedTable(schema, tableName || 'ExportedData', dialect)
  const overriding = hasAlwaysIdentity ? ' OVERRIDING SYSTEM VALUE' : ''
  const start = `INSERT INTO ${table} (${names})${overriding} VALUES (`
  const writers = columns.map((column) => {
    const read = cellReader(column.name)
    const write =
      dialect === 'mysql'
        ? createMysqlWriter(column)
        : createStandardWriter(column, sourceDialect === 'sqlite')
    return (row: RowValues) => {
      const value = read(row)
      return isPlaceholder(value) ? 'NULL' : write(value)
    }
  })
  const isFramed = dialect === 'mysql' && rows.length > 0
  if (isFramed) yield `SET ${MYSQL_START.join(', ')};`
  for (const row of rows) yield `${start}${writers.map((write) => write(row)).join(', ')});`
  if (isFramed) yield `SET ${MYSQL_END.join(', ')};`
}
