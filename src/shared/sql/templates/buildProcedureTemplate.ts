/*
 * Writes a sample procedure with one text parameter for each dialect that has procedures, and a
 * mere SQL comment for the others. The bodies differ because the dialects disagree on what a
 * procedure may do.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable } from '@/shared/sql/quoting'

export const buildProcedureTemplate = (
  dialect: SqlDialect,
  schema: string | undefined,
  objectName: string,
): string => {
  const name = formatQualifiedTable(schema, objectName, dialect)
  switch (dialect) {
    case 'tsql':
      return `CREATE OR ALTER PROCEDURE ${name}
  @SearchTerm NVARCHAR(100) = NULL
AS
BEGIN
  SET NOCOUNT ON;

  -- Replace with your stored procedure logic
  SELECT @SearchTerm AS [SearchTerm];
END;
GO`
    case 'postgres':
      // PL/pgSQL rejects a SELECT whose result goes nowhere, so the sample raises a notice
      // instead.
      return `CREATE OR REPLACE PROCEDURE ${name}(p_note TEXT DEFAULT NULL)
LANGUAGE plpgsql
AS $$
BEGIN
  -- Replace with your stored procedure logic
  RAISE NOTICE 'Procedure executed with note: %', p_note;
END;
$$;`
    case 'mysql':
      // MySQL has no default values for parameters, so a call must pass this one.
      return `CREATE PROCEDURE ${name}(IN p_search VARCHAR(100))
BEGIN
  -- Replace with your stored procedure logic
  SELECT p_search AS search_term;
END;`
    case 'oracle':
      // NULL; is a statement that does nothing. Oracle needs at least one between BEGIN and END.
      return `CREATE OR REPLACE PROCEDURE ${name} (
  p_note IN VARCHAR2 DEFAULT NULL
) IS
BEGIN
  -- Replace with your stored procedure logic
  NULL;
END;`
    case 'sqlite':
    case 'duckdb':
      return `-- Stored procedures are not supported on ${dialect}.`
  }
}
