import { formatSqlLiteralForPreview } from '@/providers/common/previewLiteral'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { quoteIdent } from '@/shared/sql/quoting'

/** The script may run anywhere, so it keeps to the standard, which this dialect follows. */
const DIALECT = 'postgres'

/** One INSERT for each row. A dotted table name is one name. */
export function* buildSqlStatements(
  tableName: string | undefined,
  columns: readonly string[],
  rows: Iterable<RowValues>,
): Generator<string> {
  const names = columns.map((name) => quoteIdent(name, DIALECT)).join(', ')
  const start = `INSERT INTO ${quoteIdent(tableName || 'ExportedData', DIALECT)} (${names}) VALUES (`
  const readers = columns.map(cellReader)
  for (const row of rows) {
    yield `${start}${readers.map((read) => formatSqlLiteralForPreview(read(row), DIALECT)).join(', ')});`
  }
}
