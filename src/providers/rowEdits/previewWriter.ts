import { formatSqlLiteralForPreview } from '@/providers/common/previewLiteral'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { WriteValue } from './parameterizedStatement'
import { readShownDate, toServerValue, writeMysqlExpression } from './shownValues'

/**
 * Writes values into the SQL that is shown. Whoever copies and runs it gets the same row: the servers don't
 * take dates as the results show them.
 */
export const createPreviewWriter =
  (dialect: SqlDialect, columns?: readonly CatalogColumn[]): WriteValue =>
  (value, _, columnName) => {
    const date = readShownDate(value, columnName, columns)
    if (date && dialect === 'oracle') {
      const zone = date.column.dataType.endsWith('TIME ZONE') ? ' +00:00' : ''
      return `TIMESTAMP '${date.day} ${date.time}${zone}'`
    }
    const expression = dialect === 'mysql' && writeMysqlExpression(value, columnName, columns)
    if (expression) return expression
    return formatSqlLiteralForPreview(toServerValue(value ?? null, dialect, columnName, columns), dialect)
  }
