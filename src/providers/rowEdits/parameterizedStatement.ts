import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'

/** A statement whose values travel beside it, by position or by name as the dialect has it. */
export interface ParameterizedStatement {
  sql: string
  positionalParams: CellValue[]
  namedParams: RowValues
  /** Named parameter that the server fills with the new row's address; Oracle only. */
  rowIdParam?: string
}

/** Writes a value into a statement: as a literal to be read, or as the placeholder of a bound value. */
export type WriteValue = (value: CellValue | undefined, name: string) => string

/** Databases take no structures: these go as the JSON text that the preview shows. */
const toBindable = (value: CellValue | undefined): CellValue =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : (value ?? null)

export const bindParameters = (
  dialect: SqlDialect,
  writeSql: (bind: WriteValue) => string,
): ParameterizedStatement => {
  const positionalParams: CellValue[] = []
  const namedParams: RowValues = {}

  const bind: WriteValue = (given, name) => {
    const value = toBindable(given)
    switch (dialect) {
      case 'tsql':
        namedParams[name] = value
        return `@${name}`
      case 'oracle':
        namedParams[name] = value
        return `:${name}`
      case 'postgres':
        positionalParams.push(value)
        return `$${positionalParams.length}`
      case 'mysql':
        positionalParams.push(value)
        return '?'
      default:
        // SQLite has no booleans.
        positionalParams.push(typeof value === 'boolean' ? Number(value) : value)
        return '?'
    }
  }

  return { sql: writeSql(bind), positionalParams, namedParams }
}
