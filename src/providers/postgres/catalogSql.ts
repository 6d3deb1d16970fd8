/** Each part of the catalog is read at once for the whole database. */

const isOwnSchema = (column: string): string => `${column} NOT IN ('pg_catalog', 'information_schema')`

/**
 * The server gives sizes, defaults and expressions only while nobody rebuilds or alters their table. A locked
 * table would hold up the whole catalog, so it's listed without them.
 */
const isFree = (schema: string, table: string): string => `${schema} || '.' || ${table} <> ALL (ARRAY(
      SELECT ln.nspname || '.' || lt.relname
      FROM pg_catalog.pg_locks l
      LEFT JOIN pg_catalog.pg_index li ON li.indexrelid = l.relation
      JOIN pg_catalog.pg_class lt ON lt.oid = COALESCE(li.indrelid, l.relation)
      JOIN pg_catalog.pg_namespace ln ON ln.oid = lt.relnamespace
      WHERE l.mode = 'AccessExclusiveLock'))`

/** Rows are estimated now and then: 0 may be old, and below 0 the server has never counted. */
export const TABLES_SQL = `
  SELECT t.table_schema AS "TABLE_SCHEMA", t.table_name AS "TABLE_NAME", t.table_type AS "TABLE_TYPE",
    CASE WHEN c.reltuples > 0 THEN c.reltuples::bigint
      WHEN c.reltuples = 0 AND ${isFree('t.table_schema', 't.table_name')}
      THEN CASE pg_relation_size(c.oid) WHEN 0 THEN 0 END END AS row_estimate,
    CASE WHEN t.table_type = 'BASE TABLE' AND ${isFree('t.table_schema', 't.table_name')}
      THEN pg_total_relation_size(c.oid) END AS total_bytes,
    c.oid::text AS oid,
    (SELECT w.oid::text FROM pg_catalog.pg_inherits h JOIN pg_catalog.pg_class w ON w.oid = h.inhparent
     WHERE h.inhrelid = c.oid AND w.relkind = 'p') AS whole_oid
  FROM information_schema.tables t
  LEFT JOIN pg_catalog.pg_namespace n ON n.nspname = t.table_schema
  LEFT JOIN pg_catalog.pg_class c ON c.relnamespace = n.oid AND c.relname = t.table_name
  WHERE ${isOwnSchema('t.table_schema')}
  ORDER BY t.table_schema, t.table_name`

/**
 * In any order. The information schema tells the same, in five times as long. Old servers lack the last two members of
 * an attribute: there the names mean those of the outer query.
 */
export const COLUMNS_SQL = `
  SELECT c.*
  FROM (SELECT '' AS attidentity, '' AS attgenerated) absent
  CROSS JOIN LATERAL (
    SELECT n.nspname AS "TABLE_SCHEMA", t.relname AS "TABLE_NAME", a.attname AS "COLUMN_NAME",
      CASE WHEN base.typelem <> 0 AND base.typlen = -1 THEN 'ARRAY'
        WHEN base.typnamespace = 'pg_catalog'::regnamespace THEN format_type(base.oid, NULL)
        ELSE 'USER-DEFINED' END AS data_type,
      NOT (a.attnotnull OR type.typnotnull) AS is_nullable,
      CASE WHEN attgenerated = '' AND ${isFree('n.nspname', 't.relname')}
        THEN pg_get_expr(d.adbin, d.adrelid) END AS column_default,
      CASE WHEN modifier <> -1 THEN information_schema._pg_char_max_length(base.oid, modifier) END AS character_maximum_length,
      CASE base.typcategory WHEN 'N' THEN information_schema._pg_numeric_precision(base.oid, modifier) END AS numeric_precision,
      CASE base.typcategory WHEN 'N' THEN information_schema._pg_numeric_scale(base.oid, modifier) END AS numeric_scale,
      a.attnum AS ordinal_position, attidentity AS identity, attgenerated <> '' AS is_generated
    FROM pg_catalog.pg_attribute a
    JOIN pg_catalog.pg_class t ON t.oid = a.attrelid
    JOIN pg_catalog.pg_namespace n ON n.oid = t.relnamespace
    JOIN pg_catalog.pg_type type ON type.oid = a.atttypid
    JOIN pg_catalog.pg_type base ON base.oid = CASE type.typtype WHEN 'd' THEN type.typbasetype ELSE type.oid END
    CROSS JOIN LATERAL (SELECT CASE type.typtype WHEN 'd' THEN type.typtypmod ELSE a.atttypmod END AS modifier) m
    LEFT JOIN pg_catalog.pg_attrdef d ON d.adrelid = a.attrelid AND d.adnum = a.attnum
    WHERE a.attnum > 0 AND NOT a.attisdropped AND t.relkind IN ('r', 'v', 'f', 'p') AND ${isOwnSchema('n.nspname')}
      AND (pg_has_role(t.relowner, 'USAGE')
        OR has_column_privilege(t.oid, a.attnum, 'SELECT, INSERT, UPDATE, REFERENCES'))
  ) c`

/** The information schema would hide the keys from all who may only read the table. */
export const PRIMARY_KEYS_SQL = `
  SELECT n.nspname AS "TABLE_SCHEMA", t.relname AS "TABLE_NAME", a.attname AS "COLUMN_NAME"
  FROM pg_catalog.pg_constraint k
  JOIN pg_catalog.pg_class t ON t.oid = k.conrelid
  JOIN pg_catalog.pg_namespace n ON n.oid = t.relnamespace
  JOIN pg_catalog.pg_attribute a ON a.attrelid = k.conrelid AND a.attnum = ANY (k.conkey)
  WHERE k.contype = 'p' AND ${isOwnSchema('n.nspname')}`

/**
 * A key to a partitioned table has another entry for each partition; those have a parent on the same table.
 * Old servers have no such column, which a record read as JSON may lack.
 */
export const FOREIGN_KEYS_SQL = `
  SELECT k.conname AS "FK_NAME", n.nspname AS "TABLE_SCHEMA", t.relname AS "TABLE_NAME", a.attname AS "COLUMN_NAME",
    rn.nspname AS "REF_SCHEMA", rt.relname AS "REF_TABLE", ra.attname AS "REF_COLUMN"
  FROM pg_catalog.pg_constraint k
  JOIN pg_catalog.pg_class t ON t.oid = k.conrelid
  JOIN pg_catalog.pg_namespace n ON n.oid = t.relnamespace
  JOIN pg_catalog.pg_class rt ON rt.oid = k.confrelid
  JOIN pg_catalog.pg_namespace rn ON rn.oid = rt.relnamespace
  CROSS JOIN LATERAL unnest(k.conkey, k.confkey) WITH ORDINALITY AS pair (attnum, ref_attnum, place)
  JOIN pg_catalog.pg_attribute a ON a.attrelid = k.conrelid AND a.attnum = pair.attnum
  JOIN pg_catalog.pg_attribute ra ON ra.attrelid = k.confrelid AND ra.attnum = pair.ref_attnum
  LEFT JOIN pg_catalog.pg_constraint parent ON parent.oid = (to_jsonb(k) ->> 'conparentid')::oid
  WHERE k.contype = 'f' AND parent.conrelid IS DISTINCT FROM k.conrelid AND ${isOwnSchema('n.nspname')}
  ORDER BY n.nspname, t.relname, k.conname, pair.place`

/** Only the key columns: after them come columns that the index merely includes. */
export const INDEXES_SQL = `
  SELECT n.nspname AS "TABLE_SCHEMA", t.relname AS "TABLE_NAME", i.relname AS "INDEX_NAME",
    ix.indisunique AS "IS_UNIQUE", ix.indisprimary AS "IS_PRIMARY",
    COALESCE(a.attname::text, CASE WHEN ${isFree('n.nspname', 't.relname')}
      THEN pg_get_indexdef(ix.indexrelid, place, true) END, 'expression') AS "COLUMN_NAME"
  FROM pg_catalog.pg_index ix
  JOIN pg_catalog.pg_class t ON t.oid = ix.indrelid
  JOIN pg_catalog.pg_class i ON i.oid = ix.indexrelid
  JOIN pg_catalog.pg_namespace n ON n.oid = t.relnamespace
  CROSS JOIN LATERAL generate_series(1, COALESCE((to_jsonb(ix) ->> 'indnkeyatts')::int, ix.indnatts)) AS place
  LEFT JOIN pg_catalog.pg_attribute a ON a.attrelid = t.oid AND a.attnum = ix.indkey[place - 1]
  WHERE ${isOwnSchema('n.nspname')} AND t.relkind <> 't'
  ORDER BY n.nspname, t.relname, i.relname, place`

/**
 * A routine's specific name ends in its object id. The server has no definition for an aggregate. Reading one
 * whose body is parsed SQL would wait for any table that is being altered, so it's left out then.
 */
export const ROUTINES_SQL = `
  SELECT routine_schema, routine_name, routine_type,
    CASE WHEN NOT EXISTS (SELECT FROM pg_catalog.pg_aggregate a WHERE a.aggfnoid = p.oid)
      AND (to_jsonb(p) ->> 'prosqlbody' IS NULL
        OR NOT EXISTS (SELECT FROM pg_catalog.pg_locks WHERE mode = 'AccessExclusiveLock' AND relation IS NOT NULL))
      THEN pg_catalog.pg_get_functiondef(p.oid) END AS definition,
    pg_catalog.oidvectortypes(p.proargtypes) AS argument_types
  FROM information_schema.routines
  JOIN pg_catalog.pg_proc p ON p.oid = substring(specific_name FROM '[0-9]+$')::oid
  WHERE ${isOwnSchema('routine_schema')}
  ORDER BY routine_schema, routine_name, argument_types`

export const TRIGGERS_SQL = `
  SELECT n.nspname AS trigger_schema, g.tgname AS trigger_name, t.relname AS event_object_table,
    CASE WHEN ${isFree('n.nspname', 't.relname')} THEN pg_catalog.pg_get_triggerdef(g.oid) END AS definition
  FROM pg_catalog.pg_trigger g
  JOIN pg_catalog.pg_class t ON t.oid = g.tgrelid
  JOIN pg_catalog.pg_namespace n ON n.oid = t.relnamespace
  WHERE NOT g.tgisinternal AND ${isOwnSchema('n.nspname')}
  ORDER BY n.nspname, g.tgname, t.relname`
