/** Each part of the catalog is read at once for the whole server, or for the one schema that `?` names. */

const SERVER_SCHEMAS = "'information_schema', 'mysql', 'performance_schema', 'sys'"

/**
 * When built for one schema, each text holds exactly one `?`, to be bound to the schema's name;
 * built for the whole server, it holds none.
 */
interface CatalogStatements {
  tables: string
  columns: string
  foreignKeys: string
  indexes: string
  routines: string
  triggers: string
}

/**
 * For TABLE_SCHEMA the condition becomes `TABLE_SCHEMA = ?` with a database, and `TABLE_SCHEMA NOT
 * IN ('information_schema', …)` without one.
 */
export const buildCatalogStatements = (hasDatabase: boolean): CatalogStatements => {
  // Both arguments go into the SQL as they are, so they must be constants of this code. With a
  // database `hidden` is ignored, so a server schema such as `mysql` can be listed by naming it.
  const isShown = (column: string, hidden: string) =>
    hasDatabase ? `${column} = ?` : `${column} NOT IN (${hidden})`
  // Shared by the four statements about tables. Routines and triggers filter on their own schema
  // column, with a shorter list of hidden schemas.
  const hasShownTable = isShown('TABLE_SCHEMA', SERVER_SCHEMAS)
  // KEY_COLUMN_USAGE also lists primary and unique keys, which refer to no table, hence the extra
  // condition on foreign keys. SEQ_IN_INDEX keeps an index's columns in their defined order.
  return {
    tables: `
      SELECT TABLE_SCHEMA, TABLE_NAME, TABLE_TYPE, TABLE_ROWS, DATA_LENGTH + INDEX_LENGTH AS TOTAL_BYTES
      FROM INFORMATION_SCHEMA.TABLES WHERE ${hasShownTable}
      ORDER BY TABLE_SCHEMA, TABLE_NAME`,
    columns: `
      SELECT TABLE_SCHEMA, TABLE_NAME, COLUMN_NAME, COLUMN_TYPE, IS_NULLABLE, COLUMN_KEY, COLUMN_DEFAULT,
        CHARACTER_MAXIMUM_LENGTH, NUMERIC_PRECISION, NUMERIC_SCALE, ORDINAL_POSITION, EXTRA,
        VERSION() LIKE '%MariaDB%' AS IS_MARIADB
      FROM INFORMATION_SCHEMA.COLUMNS WHERE ${hasShownTable}
      ORDER BY TABLE_SCHEMA, TABLE_NAME, ORDINAL_POSITION`,
    foreignKeys: `
      SELECT CONSTRAINT_NAME AS FK_NAME, TABLE_SCHEMA, TABLE_NAME, COLUMN_NAME,
        REFERENCED_TABLE_SCHEMA AS REF_SCHEMA, REFERENCED_TABLE_NAME AS REF_TABLE, REFERENCED_COLUMN_NAME AS REF_COLUMN
      FROM INFORMATION_SCHEMA.KEY_COLUMN_USAGE WHERE ${hasShownTable} AND REFERENCED_TABLE_NAME IS NOT NULL`,
    indexes: `
      SELECT TABLE_SCHEMA, TABLE_NAME, INDEX_NAME, NON_UNIQUE = 0 AS IS_UNIQUE, INDEX_NAME = 'PRIMARY' AS IS_PRIMARY,
        INDEX_TYPE, COLUMN_NAME
      FROM INFORMATION_SCHEMA.STATISTICS WHERE ${hasShownTable}
      ORDER BY TABLE_SCHEMA, TABLE_NAME, INDEX_NAME, SEQ_IN_INDEX`,
    routines: `
      SELECT ROUTINE_TYPE, ROUTINE_SCHEMA, ROUTINE_NAME
      FROM INFORMATION_SCHEMA.ROUTINES WHERE ${isShown('ROUTINE_SCHEMA', "'sys', 'mysql'")}
      ORDER BY ROUTINE_SCHEMA, ROUTINE_NAME`,
    triggers: `
      SELECT 'TRIGGER' AS ROUTINE_TYPE, TRIGGER_SCHEMA AS ROUTINE_SCHEMA, TRIGGER_NAME AS ROUTINE_NAME
      FROM INFORMATION_SCHEMA.TRIGGERS WHERE ${isShown('TRIGGER_SCHEMA', "'sys', 'mysql'")}
      ORDER BY TRIGGER_SCHEMA, TRIGGER_NAME`,
  }
}
