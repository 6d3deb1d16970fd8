/**
 * Each part of the catalog is read at once for the whole database. The server shows a login only what it may
 * see. Names of views and columns are written as the server has them: its collation may tell letter case.
 */

const TABLES = `
  SELECT t.TABLE_SCHEMA, t.TABLE_NAME, t.TABLE_TYPE,
    SUM(CASE WHEN p.index_id IN (0, 1) THEN p.rows ELSE 0 END) AS ROW_COUNT
  FROM INFORMATION_SCHEMA.TABLES AS t
  LEFT JOIN sys.tables AS st ON st.name = t.TABLE_NAME AND SCHEMA_NAME(st.schema_id) = t.TABLE_SCHEMA
  LEFT JOIN sys.partitions AS p ON p.object_id = st.object_id
  GROUP BY t.TABLE_SCHEMA, t.TABLE_NAME, t.TABLE_TYPE
  ORDER BY t.TABLE_SCHEMA, t.TABLE_NAME`

/** The server itself writes row versions and, in tables that keep their history, the period of a row. */
const COLUMNS = `
  SELECT c.TABLE_SCHEMA, c.TABLE_NAME, c.COLUMN_NAME, c.DATA_TYPE, c.IS_NULLABLE, c.COLUMN_DEFAULT,
    c.CHARACTER_MAXIMUM_LENGTH, c.NUMERIC_PRECISION, c.NUMERIC_SCALE, c.ORDINAL_POSITION,
    CAST(ISNULL(sc.is_identity, 0) AS bit) AS IS_IDENTITY,
    CAST(CASE
      WHEN sc.is_computed = 1 OR LOWER(c.DATA_TYPE) IN ('timestamp', 'rowversion')
        OR COLUMNPROPERTY(sc.object_id, sc.name, 'GeneratedAlwaysType') > 0
      THEN 1 ELSE 0 END AS bit) AS IS_COMPUTED
  FROM INFORMATION_SCHEMA.COLUMNS AS c
  LEFT JOIN sys.objects AS o ON o.name = c.TABLE_NAME AND SCHEMA_NAME(o.schema_id) = c.TABLE_SCHEMA
  LEFT JOIN sys.columns AS sc ON sc.object_id = o.object_id AND sc.name = c.COLUMN_NAME
  ORDER BY c.TABLE_SCHEMA, c.TABLE_NAME, c.ORDINAL_POSITION`

const PRIMARY_KEYS = `
  SELECT k.TABLE_SCHEMA, k.TABLE_NAME, k.COLUMN_NAME
  FROM INFORMATION_SCHEMA.TABLE_CONSTRAINTS AS tc
  JOIN INFORMATION_SCHEMA.KEY_COLUMN_USAGE AS k ON k.CONSTRAINT_NAME = tc.CONSTRAINT_NAME
    AND k.TABLE_SCHEMA = tc.TABLE_SCHEMA AND k.TABLE_NAME = tc.TABLE_NAME
  WHERE tc.CONSTRAINT_TYPE = 'PRIMARY KEY'`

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

/** Functions such as OBJECT_ID would wait for an open transaction that has made a routine. */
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
export const CATALOG_SQL = [TABLES, COLUMNS, PRIMARY_KEYS, FOREIGN_KEYS, INDEXES, ROUTINES, TRIGGERS].join(
  ';\n',
)
