/*
 * Writes a sample function that returns its argument, or 0 for a null, in the syntax of each
 * dialect. The switch shares only the quoted name between its cases.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable } from '@/shared/sql/quoting'

export const buildFunctionTemplate = (
  dialect: SqlDialect,
  schema: string | undefined,
  objectName: string,
): string => {
  const name = formatQualifiedTable(schema, objectName, dialect)
  switch (dialect) {
    case 'tsql':
      // CREATE FUNCTION must be alone in its batch, so GO closes the batch behind it.
      return `CREATE OR ALTER FUNCTION ${name} (
  @InputValue INT
)
RETURNS INT
AS
BEGIN
  RETURN COALESCE(@InputValue, 0);
END;
GO`
    case 'postgres':
      return `CREATE OR REPLACE FUNCTION ${name}(p_value INTEGER)
RETURNS INTEGER
LANGUAGE plpgsql
AS $$
BEGIN
  RETURN COALESCE(p_value, 0);
END;
$$;`
    case 'mysql':
      // With binary logging on, MySQL by default refuses a function that declares nothing like
      // DETERMINISTIC.
      return `CREATE FUNCTION ${name}(p_value INT)
RETURNS INT
DETERMINISTIC
BEGIN
  RETURN COALESCE(p_value, 0);
END;`
    case 'oracle':
      return `CREATE OR REPLACE FUNCTION ${name} (
  p_value IN NUMBER
) RETURN NUMBER IS
BEGIN
  RETURN NVL(p_value, 0);
END;`
    case 'sqlite':
    case 'duckdb':
      // A comment is returned instead of an error, so callers get text that runs as nothing.
      return `-- SQL functions via DDL are not supported on ${dialect}.`
  }
}
