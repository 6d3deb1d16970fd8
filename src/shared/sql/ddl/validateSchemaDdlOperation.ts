/*
 * Checks a schema change and gathers its problems as messages instead of stopping at the first. An
 * unsupported dialect ends the check at once; otherwise the names of the target come first, then
 * the operation by its kind. The helpers leave undefined where a check passed, and the exported
 * function filters these out at the end. Warnings have no influence on valid.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isRecord } from '@/shared/isRecord'
import { validateDataType } from './dataType'
import { isSchemaDdlSupportedDialect, type SchemaDdlTarget } from './ddlTarget'
import { parseAndValidateDefaultValue } from './defaultValue'
import { validateIdentifier, validateOptionalSchema } from './identifierRules'

interface SchemaDdlValidation {
  /** True exactly when there are no errors. */
  valid: boolean
  errors: string[]
  warnings: string[]
}

type Problem = string | undefined

/** The operation comes from the other process as plain data, so nothing is taken for granted. */
type OperationRecord = Record<string, unknown>

const checkDefault = (
  operation: OperationRecord,
  dialect: SqlDialect,
): { errors: Problem[]; warning?: string } => {
  // The data type goes along because it decides whether true or 1.50 is meant as a text.
  const parsed = parseAndValidateDefaultValue(operation.defaultValue, dialect, operation.dataType)
  const errors: Problem[] = [parsed.error]
  let warning: string | undefined
  // A missing nullable counts as NOT NULL. A refused default has hasDefault false, so it brings
  // this message besides its own error.
  if (!operation.nullable && (!parsed.hasDefault || parsed.isNullLiteral)) {
    // For the other dialects this is only a warning: whether the change fails depends on rows that
    // can't be seen from here.
    if (dialect === 'sqlite') {
      errors.push('SQLite requires a non-NULL DEFAULT value when adding a NOT NULL column.')
    } else {
      warning =
        'Adding a NOT NULL column without a DEFAULT value will fail if the table already contains rows.'
    }
  }
  if (dialect === 'sqlite' && parsed.isDynamicExpression) {
    errors.push(
      `SQLite ALTER TABLE ADD COLUMN does not allow non-constant default "${parsed.formatted}". Use a constant literal default or omit the default.`,
    )
  }
  return { errors, warning }
}

/**
 * Each column adds its own problems, so one bad entry doesn't hide those of the next.
 */
const checkIndexColumns = (columns: unknown): Problem[] => {
  if (!Array.isArray(columns) || !columns.length)
    return ['Select at least one column to include in the index.']
  const seen = new Set<string>()
  return columns.flatMap((column: unknown): Problem[] => {
    // An entry that is no record is read as one without a name and refused, where destructuring
    // null would throw.
    const { name, direction } = isRecord(column) ? column : {}
    const problem = validateIdentifier(name, 'Index column name')
    if (problem !== undefined) return [problem]
    const trimmed = String(name).trim()
    const isRepeated = seen.has(trimmed.toLowerCase())
    // Names are compared trimmed and in lower case: after "Name", " name" is a duplicate. A column
    // with a refused name never gets here and isn't remembered.
    seen.add(trimmed.toLowerCase())
    const isDirection = direction === undefined || direction === 'ASC' || direction === 'DESC'
    return [
      isRepeated ? `Duplicate column "${trimmed}" in index definition.` : undefined,
      isDirection ? undefined : `Invalid sort direction "${direction}" for column "${name}".`,
    ]
  })
}

/**
 * Applies to every supported dialect and ignores case and leading blanks.
 */
const checkDroppedIndex = (indexName: unknown): Problem => {
  const problem = validateIdentifier(indexName, 'Index name')
  if (problem !== undefined) return problem
  return /^\s*sqlite_autoindex_/i.test(String(indexName))
    ? 'Cannot drop a SQLite auto-generated primary key or unique constraint index.'
    : undefined
}

const checkOperation = (operation: unknown, dialect: SqlDialect): { errors: Problem[]; warning?: string } => {
  // A missing or empty kind is reported like a missing operation; only another unknown kind is
  // named in the message.
  if (!isRecord(operation) || !operation.kind) return { errors: ['Schema DDL operation is required.'] }
  switch (operation.kind) {
    case 'add_column': {
      const { errors, warning } = checkDefault(operation, dialect)
      const name = validateIdentifier(operation.columnName, 'Column name')
      // The default was checked first to get its warning, but its errors go last, after those of
      // the name and the type.
      return { errors: [name, validateDataType(operation.dataType).error, ...errors], warning }
    }
    case 'create_index':
      return {
        errors: [
          validateIdentifier(operation.indexName, 'Index name'),
          ...checkIndexColumns(operation.columns),
        ],
      }
    case 'drop_index':
      return { errors: [checkDroppedIndex(operation.indexName)] }
    default:
      return { errors: [`Unsupported schema DDL operation kind: ${operation.kind}`] }
  }
}

/** Everything that is wrong with a schema change, in the order of its fields. */
export const validateSchemaDdlOperation = (
  operation: unknown,
  dialect: SqlDialect,
  target?: SchemaDdlTarget,
): SchemaDdlValidation => {
  if (!isSchemaDdlSupportedDialect(dialect)) {
    const error = `Schema DDL operations are not supported for read-only "${dialect}" data sources.`
    return { valid: false, errors: [error], warnings: [] }
  }
  // Without a target only the operation is checked, so a caller who leaves it out gets no word
  // about the table's name.
  const targetErrors = target
    ? [validateOptionalSchema(target.schema), validateIdentifier(target.tableName, 'Table name')]
    : []
  const { errors: operationErrors, warning } = checkOperation(operation, dialect)
  const errors = [...targetErrors, ...operationErrors].filter((error) => error !== undefined)
  return { valid: !errors.length, errors, warnings: warning === undefined ? [] : [warning] }
}
