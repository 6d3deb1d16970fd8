import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { toServerValue, writeMysqlExpression } from './shownValues'

/** A statement whose values travel beside it, by position or by name as the dialect has it. */
export interface ParameterizedStatement {
  sql: string
  positionalParams: CellValue[]
  namedParams: RowValues
  /** The column that each named parameter is compared with or written to. */
  paramColumns: Record<string, string>
  /** Named parameter that the server fills with the new row's address; Oracle only. */
  rowIdParam?: string
}

/** Writes a value into a statement: as a literal for the preview, or as the placeholder of a bound value. */
export type WriteValue = (value: CellValue | undefined, name: string, column?: string) => string

/** The previewed value in a form that the database accepts. */
const toBindable = (value: CellValue, dialect: SqlDialect): CellValue => {
  // PostgreSQL reads 1 and 0 as a boolean or as a bit, whichever the column is.
  const takesDigits = dialect === 'sqlite' || dialect === 'oracle' || dialect === 'postgres'
  if (typeof value === 'boolean' && takesDigits) return Number(value)
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : value
}

export const bindParameters = (
  dialect: SqlDialect,
  writeSql: (bind: WriteValue) => string,
  tableColumns?: readonly CatalogColumn[],
): ParameterizedStatement => {
  const positionalParams: CellValue[] = []
  const namedParams: RowValues = {}
  const paramColumns: Record<string, string> = {}

  const bind: WriteValue = (given, name, column) => {
    const expression = dialect === 'mysql' && writeMysqlExpression(given, column, tableColumns)
    if (expression) return expression
    const value = toBindable(toServerValue(given ?? null, dialect, column, tableColumns), dialect)
    if (column !== undefined) paramColumns[name] = column
    switch (dialect) {
      case 'tsql':
        // Parameters have types here, and no type of NULL fits every column.
        if (value === null) return 'NULL'
        namedParams[name] = value
        return `@${name}`
      case 'oracle':
        namedParams[name] = value
        return `:${name}`
      case 'postgres':
        positionalParams.push(value)
        return `$${positionalParams.length}`
      default:
        positionalParams.push(value)
        return '?'
    }
  }

  return { sql: writeSql(bind), positionalParams, namedParams, paramColumns }
}
