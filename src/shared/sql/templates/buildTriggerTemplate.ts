/*
 * Writes a sample trigger that fires after an insert into the target table. Most dialects hold the
 * body in the trigger itself, while Postgres needs a function of its own, so that case returns two
 * statements.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import { sanitizeIdentifierFragment } from './sanitizeIdentifierFragment'

export const buildTriggerTemplate = (
  dialect: SqlDialect,
  schema: string | undefined,
  objectName: string,
  targetTableSchema: string | undefined,
  targetTableName: string,
): string => {
  const name = formatQualifiedTable(schema, objectName, dialect)
  const target = formatQualifiedTable(targetTableSchema ?? schema, targetTableName, dialect)
  switch (dialect) {
    case 'tsql':
      // SQL Server fires this once per statement, not per row, so `inserted` may hold many rows or
      // none. A body that expects a single row would break on a bulk insert.
      return `CREATE OR ALTER TRIGGER ${name}
ON ${target}
AFTER INSERT
AS
BEGIN
  SET NOCOUNT ON;

  -- Inspect newly inserted rows via the inserted virtual table
  SELECT COUNT(*) AS [InsertedRowCount] FROM inserted;
END;
GO`
    case 'postgres': {
      // The object name becomes a fragment before the suffix is added: "trg x" gives "trg_x_fn".
      const functionName = `${sanitizeIdentifierFragment(objectName)}_fn`
      const triggerFunction = formatQualifiedTable(schema, functionName, dialect)
      // The function comes first because the trigger refers to it. The trigger's own name is
      // quoted without a schema, since Postgres puts a trigger in the schema of its table and
      // accepts no other.
      return `CREATE OR REPLACE FUNCTION ${triggerFunction}()
RETURNS TRIGGER
LANGUAGE plpgsql
AS $$
BEGIN
  -- Inspect or adjust NEW before returning
  RETURN NEW;
END;
$$;

CREATE TRIGGER ${quoteIdent(objectName, dialect)}
AFTER INSERT ON ${target}
FOR EACH ROW
EXECUTE FUNCTION ${triggerFunction}();`
    }
    case 'mysql':
      return `CREATE TRIGGER ${name}
AFTER INSERT ON ${target}
FOR EACH ROW
BEGIN
  -- Reference inserted values via NEW.<column>
  SET @last_trigger_run = CURRENT_TIMESTAMP;
END;`
    case 'oracle':
      return `CREATE OR REPLACE TRIGGER ${name}
AFTER INSERT ON ${target}
FOR EACH ROW
BEGIN
  -- Reference inserted values via :NEW.<column>
  NULL;
END;`
    case 'sqlite':
    case 'duckdb':
      // SQLite allows no empty trigger body, and SELECT 1 fills it without changing data.
      return `CREATE TRIGGER IF NOT EXISTS ${name}
AFTER INSERT ON ${target}
FOR EACH ROW
BEGIN
  -- Reference inserted values via NEW.<column>
  SELECT 1;
END;`
  }
}
