/*
 * Writes the one statement that adds a column, creates an index or drops one. Validation runs
 * first, and its first error ends the build. The writers don't look at errors themselves, so they
 * may be reached only through `buildSchemaDdlSql`. Warnings are handed back on success and failure
 * alike.
 */
import type { SchemaDdlOperation } from '@/shared/data/schemaDdl'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { Outcome } from '@/shared/outcome'
import { quoteIdent } from '@/shared/sql/quoting'
import { validateDataType } from './dataType'
import {
  formatDdlQualifiedTable,
  hasExplicitSchema,
  isSchemaDdlSupportedDialect,
  type SchemaDdlDialect,
  type SchemaDdlTarget,
} from './ddlTarget'
import { parseAndValidateDefaultValue } from './defaultValue'
import { validateSchemaDdlOperation } from './validateSchemaDdlOperation'

type SchemaDdlBuild = Outcome & {
  /** One statement; empty on failure. */
  sql: string
  warnings: string[]
}

/**
 * Narrows the union to the member with the given kind, so each writer sees just the fields of its
 * own operation.
 */
type Operation<Kind extends SchemaDdlOperation['kind']> = Extract<SchemaDdlOperation, { kind: Kind }>

const writeAddColumn = (
  operation: Operation<'add_column'>,
  dialect: SchemaDdlDialect,
  table: string,
): string => {
  // Relies on the type having passed validation: for a refused type `normalized` is empty, and the
  // column would be written without one.
  const column = `${quoteIdent(operation.columnName.trim(), dialect)} ${validateDataType(operation.dataType).normalized}`
  const { hasDefault, formatted } = parseAndValidateDefaultValue(
    operation.defaultValue,
    dialect,
    operation.dataType,
  )
  // SQL Server gets the default in parentheses: a formatted 0 becomes ` DEFAULT (0)` there and `
  // DEFAULT 0` elsewhere. Each part brings its own leading space, so an absent one can be empty.
  const defaultPart = hasDefault ? ` DEFAULT ${dialect === 'tsql' ? `(${formatted})` : formatted}` : ''
  // In SQLite and PostgreSQL a column is nullable when nothing is said. SQL Server's answer can
  // depend on settings, so NULL is spelled out there.
  const nullWord = dialect === 'sqlite' || dialect === 'postgres' ? '' : ' NULL'
  const nullPart = operation.nullable ? nullWord : ' NOT NULL'
  switch (dialect) {
    // Oracle wants the default ahead of the null constraint, as in `ADD (qty NUMBER DEFAULT 0 NOT
    // NULL)`; the other branches write it last.
    case 'oracle':
      return `ALTER TABLE ${table} ADD (${column}${defaultPart}${nullPart});`
    case 'tsql':
      return `ALTER TABLE ${table} ADD ${column}${nullPart}${defaultPart};`
    default:
      return `ALTER TABLE ${table} ADD COLUMN ${column}${nullPart}${defaultPart};`
  }
}

const writeCreateIndex = (
  operation: Operation<'create_index'>,
  dialect: SchemaDdlDialect,
  table: string,
): string => {
  // Ascending is the default order of an index column, so only DESC is written.
  const columns = operation.columns.map(
    ({ name, direction }) => quoteIdent(name.trim(), dialect) + (direction === 'DESC' ? ' DESC' : ''),
  )
  const unique = operation.isUnique ? 'UNIQUE ' : ''
  return `CREATE ${unique}INDEX ${quoteIdent(operation.indexName.trim(), dialect)} ON ${table} (${columns.join(', ')});`
}

const writeDropIndex = (
  operation: Operation<'drop_index'>,
  dialect: SchemaDdlDialect,
  table: string,
  schema: string | undefined,
): string => {
  const index = quoteIdent(operation.indexName.trim(), dialect)
  // In SQL Server and MySQL an index name belongs to its table, so the table must be named.
  // PostgreSQL and Oracle keep indexes by schema, and SQLite gets the bare index name.
  if (dialect === 'tsql' || dialect === 'mysql') return `DROP INDEX ${index} ON ${table};`
  return dialect !== 'sqlite' && hasExplicitSchema(schema)
    ? `DROP INDEX ${quoteIdent(schema.trim(), dialect)}.${index};`
    : `DROP INDEX ${index};`
}

const writeOperation = (
  operation: SchemaDdlOperation,
  dialect: SchemaDdlDialect,
  { schema, tableName }: SchemaDdlTarget,
): string => {
  const table = formatDdlQualifiedTable(schema, tableName, dialect)
  switch (operation.kind) {
    case 'add_column':
      return writeAddColumn(operation, dialect, table)
    case 'create_index':
      return writeCreateIndex(operation, dialect, table)
    case 'drop_index':
      return writeDropIndex(operation, dialect, table, schema)
  }
}

/** The statement of a schema change. Both processes build it, and only what passes here reaches a database. */
export const buildSchemaDdlSql = (
  operation: SchemaDdlOperation,
  dialect: SqlDialect,
  target: SchemaDdlTarget,
): SchemaDdlBuild => {
  const { errors, warnings } = validateSchemaDdlOperation(operation, dialect, target)
  // The dialect test also narrows the type for `writeOperation`. If it fails without a validation
  // error, the general message steps in.
  if (errors.length || !isSchemaDdlSupportedDialect(dialect)) {
    return { ok: false, sql: '', warnings, error: errors[0] ?? 'Invalid schema DDL operation.' }
  }
  return { ok: true, sql: writeOperation(operation, dialect, target), warnings }
}
