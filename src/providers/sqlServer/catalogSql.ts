/**
 * Each part of the catalog is read at once for the whole database. The server shows a login only what it may
 * see. Names of views and columns are written as the server has them: its collation may tell letter case.
 *
 * Who changes the schema locks its part of the catalog until the transaction ends. Only a read of what isn't committed
 * passes by, and only in the catalog's own views: functions such as OBJECT_ID, and INFORMATION_SCHEMA, which is made
 * of them, wait all the same. So do the definitions in the views, which come from OBJECT_DEFINITION.
 */

/** Ends with the text that it begins. */
const PASS_LOCKS = 'SET TRANSACTION ISOLATION LEVEL READ UNCOMMITTED;\nSET LOCK_TIMEOUT 2000'

const TABLES = `
  SELECT s.name AS TABLE_SCHEMA, o.name AS TABLE_NAME,
    CASE WHEN o.type = 'V' THEN 'VIEW' ELSE 'BASE TABLE' END AS TABLE_TYPE,
    SUM(CASE WHEN p.index_id IN (0, 1) THEN p.rows ELSE 0 END) AS ROW_COUNT
  FROM sys.objects AS o
  JOIN sys.schemas AS s ON s.schema_id = o.schema_id
  LEFT JOIN sys.partitions AS p ON p.object_id = o.object_id AND o.type = 'U'
  WHERE o.type IN ('U', 'V')
  GROUP BY s.name, o.name, o.type
  ORDER BY s.name, o.name`

/**
 * The server itself writes row versions and, in tables that keep their history, the period of a row. Older servers
 * have no such tables, and take the 0 for the column that their own view lacks. The lengths are in bytes.
 */
const COLUMNS = `
  SELECT s.name AS TABLE_SCHEMA, o.name AS TABLE_NAME, c.name AS COLUMN_NAME, COALESCE(b.name, t.name) AS DATA_TYPE,
    CASE WHEN c.is_nullable = 1 THEN 'YES' ELSE 'NO' END AS IS_NULLABLE, d.definition AS COLUMN_DEFAULT,
    CASE
      WHEN b.name IN ('text', 'ntext', 'image') THEN -1
      WHEN b.name IN ('nchar', 'nvarchar') AND c.max_length > 0 THEN c.max_length / 2
      ELSE c.max_length END AS CHARACTER_MAXIMUM_LENGTH,
    c.precision AS NUMERIC_PRECISION,
    CASE WHEN b.name IN ('tinyint', 'smallint', 'int', 'bigint', 'decimal', 'numeric', 'money', 'smallmoney')
      THEN c.scale END AS NUMERIC_SCALE,
    c.column_id AS ORDINAL_POSITION, c.is_identity AS IS_IDENTITY,
    CAST(CASE
      WHEN c.is_computed = 1 OR b.name = 'timestamp' OR (
        SELECT generated_always_type FROM sys.columns AS g
        WHERE g.object_id = c.object_id AND g.column_id = c.column_id
      ) > 0
      THEN 1 ELSE 0 END AS bit) AS IS_COMPUTED
  FROM sys.columns AS c
  JOIN sys.objects AS o ON o.object_id = c.object_id
  JOIN sys.schemas AS s ON s.schema_id = o.schema_id
  LEFT JOIN sys.types AS t ON t.user_type_id = c.user_type_id
  LEFT JOIN sys.types AS b ON b.user_type_id = c.system_type_id
  LEFT JOIN sys.default_constraints AS d ON d.object_id = c.default_object_id
  CROSS JOIN (SELECT 0 AS generated_always_type) AS older
  WHERE o.type IN ('U', 'V')
  ORDER BY s.name, o.name, c.column_id`

const PRIMARY_KEYS = `
  SELECT s.name AS TABLE_SCHEMA, t.name AS TABLE_NAME, c.name AS COLUMN_NAME
  FROM sys.indexes AS i
  JOIN sys.tables AS t ON t.object_id = i.object_id
  JOIN sys.schemas AS s ON s.schema_id = t.schema_id
  JOIN sys.index_columns AS ic ON ic.object_id = i.object_id AND ic.index_id = i.index_id
  JOIN sys.columns AS c ON c.object_id = ic.object_id AND c.column_id = ic.column_id
  WHERE i.is_primary_key = 1`

const FOREIGN_KEYS = `
  SELECT fk.name AS FK_NAME, ts.name AS TABLE_SCHEMA, t.name AS TABLE_NAME, c.name AS COLUMN_NAME,
    rs.name AS REF_SCHEMA, rt.name AS REF_TABLE, rc.name AS REF_COLUMN
  FROM sys.foreign_keys AS fk
  JOIN sys.foreign_key_columns AS fkc ON fkc.constraint_object_id = fk.object_id
  JOIN sys.tables AS t ON t.object_id = fkc.parent_object_id
  JOIN sys.schemas AS ts ON ts.schema_id = t.schema_id
  JOIN sys.columns AS c ON c.object_id = fkc.parent_object_id AND c.column_id = fkc.parent_column_id
  JOIN sys.tables AS rt ON rt.object_id = fkc.referenced_object_id
  JOIN sys.schemas AS rs ON rs.schema_id = rt.schema_id
  JOIN sys.columns AS rc ON rc.object_id = fkc.referenced_object_id AND rc.column_id = fkc.referenced_column_id
  ORDER BY ts.name, t.name, fk.name, fkc.constraint_column_id`

/** Special indexes, such as column stores, have no key order. Elsewhere, columns without one are no keys. */
const INDEXES = `
  SELECT s.name AS TABLE_SCHEMA, t.name AS TABLE_NAME, i.name AS INDEX_NAME, i.is_unique AS IS_UNIQUE,
    i.is_primary_key AS IS_PRIMARY, i.type_desc AS INDEX_TYPE, c.name AS COLUMN_NAME
  FROM sys.indexes AS i
  JOIN sys.tables AS t ON t.object_id = i.object_id
  JOIN sys.schemas AS s ON s.schema_id = t.schema_id
  JOIN sys.index_columns AS ic ON ic.object_id = i.object_id AND ic.index_id = i.index_id
  JOIN sys.columns AS c ON c.object_id = ic.object_id AND c.column_id = ic.column_id
  WHERE i.name IS NOT NULL AND (ic.key_ordinal > 0 OR i.type_desc NOT IN ('CLUSTERED', 'NONCLUSTERED'))
  ORDER BY s.name, t.name, i.name, ic.key_ordinal, ic.index_column_id`

const ROUTINES = `
  SELECT s.name AS ROUTINE_SCHEMA, o.name AS ROUTINE_NAME,
    CASE WHEN o.type IN ('P', 'PC') THEN 'PROCEDURE' ELSE 'FUNCTION' END AS ROUTINE_TYPE,
    m.definition AS ROUTINE_DEFINITION
  FROM sys.objects AS o
  JOIN sys.schemas AS s ON s.schema_id = o.schema_id
  LEFT JOIN sys.sql_modules AS m ON m.object_id = o.object_id
  WHERE o.type IN ('P', 'PC', 'FN', 'IF', 'TF', 'FS', 'FT', 'AF')
  ORDER BY s.name, o.name`

const TRIGGERS = `
  SELECT s.name AS TRIGGER_SCHEMA, tr.name AS TRIGGER_NAME, m.definition AS DEFINITION
  FROM sys.triggers AS tr
  JOIN sys.objects AS o ON o.object_id = tr.parent_id
  JOIN sys.schemas AS s ON s.schema_id = o.schema_id
  LEFT JOIN sys.sql_modules AS m ON m.object_id = tr.object_id
  WHERE tr.is_ms_shipped = 0
  ORDER BY TRIGGER_SCHEMA, TRIGGER_NAME`

/** In the order of `CatalogRows`. */
export const CATALOG_SQL = [
  PASS_LOCKS,
  ...[TABLES, COLUMNS, PRIMARY_KEYS, FOREIGN_KEYS, INDEXES, ROUTINES, TRIGGERS],
].join(';\n')

/** Waits for nobody. That a column has a default is told all the same: else a new row would need a value there. */
export const CATALOG_WITHOUT_DEFINITIONS_SQL = CATALOG_SQL.replace(
  'd.definition',
  "CASE WHEN c.default_object_id > 0 THEN '(locked by a transaction)' END",
).replaceAll('m.definition', 'NULL')
