import type { Pool } from 'pg'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

const OBJECT_SQL = `
  SELECT c.oid, CASE WHEN c.relkind = 'v' THEN pg_get_viewdef(c.oid, true) END AS view_definition,
    array_to_string(c.reloptions, ', ') AS options,
    CASE WHEN c.relkind = 'p' THEN pg_get_partkeydef(c.oid) END AS partition_key,
    pg_get_expr(c.relpartbound, c.oid) AS partition_bound,
    (SELECT format('%I.%I', wn.nspname, w.relname) FROM pg_catalog.pg_inherits h
     JOIN pg_catalog.pg_class w ON w.oid = h.inhparent JOIN pg_catalog.pg_namespace wn ON wn.oid = w.relnamespace
     WHERE h.inhrelid = c.oid AND c.relispartition) AS partition_of
  FROM pg_catalog.pg_class c JOIN pg_catalog.pg_namespace n ON n.oid = c.relnamespace
  WHERE n.nspname = $1 AND c.relname = $2 AND c.relkind IN ('r', 'p', 'f', 'v')`

/** Columns that old servers lack are read through JSON, where they may be missing. */
const COLUMNS_SQL = `
  SELECT a.attname AS name, format_type(a.atttypid, a.atttypmod) AS type, a.attnotnull AS is_required,
    pg_get_expr(d.adbin, d.adrelid) AS expression, a.attidentity AS identity,
    to_jsonb(a) ->> 'attgenerated' AS generated,
    (SELECT quote_ident(n.nspname) || '.' || quote_ident(o.collname)
     FROM pg_catalog.pg_collation o JOIN pg_catalog.pg_namespace n ON n.oid = o.collnamespace
     WHERE o.oid = a.attcollation AND o.oid <> t.typcollation) AS collation,
    EXISTS (SELECT FROM pg_catalog.pg_depend p JOIN pg_catalog.pg_class s ON s.oid = p.objid
      WHERE p.classid = 'pg_catalog.pg_class'::regclass AND s.relkind = 'S' AND p.deptype = 'a'
        AND p.refobjid = a.attrelid AND p.refobjsubid = a.attnum) AS owns_sequence
  FROM pg_catalog.pg_attribute a
  JOIN pg_catalog.pg_type t ON t.oid = a.atttypid
  LEFT JOIN pg_catalog.pg_attrdef d ON d.adrelid = a.attrelid AND d.adnum = a.attnum
  WHERE a.attrelid = $1 AND a.attnum > 0 AND NOT a.attisdropped
  ORDER BY a.attnum`

/** Those that a default names, but no column owns: they exist without the table. */
const SEQUENCES_SQL = `
  SELECT format('CREATE SEQUENCE IF NOT EXISTS %I.%I AS %s INCREMENT BY %s MINVALUE %s MAXVALUE %s START WITH %s CACHE %s%s;',
    n.nspname, s.relname, format_type(q.seqtypid, NULL), q.seqincrement, q.seqmin, q.seqmax, q.seqstart, q.seqcache,
    CASE WHEN q.seqcycle THEN ' CYCLE' ELSE '' END) AS definition
  FROM pg_catalog.pg_sequence q
  JOIN pg_catalog.pg_class s ON s.oid = q.seqrelid
  JOIN pg_catalog.pg_namespace n ON n.oid = s.relnamespace
  WHERE EXISTS (SELECT FROM pg_catalog.pg_depend p JOIN pg_catalog.pg_attrdef d ON d.oid = p.objid
      WHERE p.classid = 'pg_catalog.pg_attrdef'::regclass AND p.refobjid = s.oid AND d.adrelid = $1)
    AND NOT EXISTS (SELECT FROM pg_catalog.pg_depend p
      WHERE p.classid = 'pg_catalog.pg_class'::regclass AND p.objid = s.oid AND p.deptype IN ('a', 'i'))
  ORDER BY definition`

/** A key to a partitioned table has another entry for each partition; those have a parent on the same table. */
const CONSTRAINTS_SQL = `
  SELECT k.conname AS name, pg_get_constraintdef(k.oid) AS definition, k.conislocal AS is_own
  FROM pg_catalog.pg_constraint k
  LEFT JOIN pg_catalog.pg_constraint parent ON parent.oid = (to_jsonb(k) ->> 'conparentid')::oid
  WHERE k.conrelid = $1 AND k.contype IN ('p', 'u', 'f', 'c', 'x') AND parent.conrelid IS DISTINCT FROM k.conrelid
  ORDER BY strpos('pufcx', k.contype::text), k.conname`

/** Without the indexes that the table's constraints or the table it is a partition of create. */
const INDEXES_SQL = `
  SELECT pg_get_indexdef(i.indexrelid) AS definition
  FROM pg_catalog.pg_index i
  WHERE i.indrelid = $1
    AND NOT EXISTS (SELECT FROM pg_catalog.pg_constraint k WHERE k.conrelid = $1 AND k.conindid = i.indexrelid)
    AND NOT EXISTS (SELECT FROM pg_catalog.pg_inherits h WHERE h.inhrelid = i.indexrelid)
  ORDER BY definition`

interface ObjectRow {
  oid: number
  view_definition: string | null
  /** Of a view, these protect its rows. */
  options: string | null
  partition_key: string | null
  partition_bound: string | null
  partition_of: string | null
}

interface ColumnRow {
  name: string
  type: string
  is_required: boolean
  /** The column's default, or the expression of a generated column. */
  expression: string | null
  identity: string
  generated: string | null
  collation: string | null
  owns_sequence: boolean
}

interface ConstraintRow {
  name: string
  definition: string
  /** A partition gets the others from its table. */
  is_own: boolean
}

const SERIAL_TYPES = new Map([
  ['smallint', 'smallserial'],
  ['integer', 'serial'],
  ['bigint', 'bigserial'],
])

const quote = (name: string): string => quoteIdent(name, 'postgres')

const describeValueSource = ({ expression, identity, generated }: ColumnRow): string => {
  if (identity) return ` GENERATED ${identity === 'a' ? 'ALWAYS' : 'BY DEFAULT'} AS IDENTITY`
  if (generated) return ` GENERATED ALWAYS AS (${expression}) ${generated === 's' ? 'STORED' : 'VIRTUAL'}`
  return expression ? ` DEFAULT ${expression}` : ''
}

const describeColumn = (column: ColumnRow): string => {
  const { name, type, is_required, expression, collation, owns_sequence } = column
  // Its default names a sequence that exists only as long as the table does.
  const serial = owns_sequence && expression?.startsWith('nextval(') && SERIAL_TYPES.get(type)
  if (serial) return `${quote(name)} ${serial}`
  const collate = collation ? ` COLLATE ${collation}` : ''
  return `${quote(name)} ${type}${collate}${is_required ? ' NOT NULL' : ''}${describeValueSource(column)}`
}

/** The statement that makes a table or view, from the server's own texts. Undefined if there is none. */
export const readObjectDdl = async (
  pool: Pool,
  schema: string,
  objectName: string,
): Promise<string | undefined> => {
  const [object] = (await pool.query<ObjectRow>(OBJECT_SQL, [schema, objectName])).rows
  if (!object) return undefined
  const name = formatQualifiedTable(schema, objectName, 'postgres')
  const options = object.options ? ` WITH (${object.options})` : ''
  if (object.view_definition) return `CREATE OR REPLACE VIEW ${name}${options} AS\n${object.view_definition}`

  const [sequences, columns, constraints, indexes] = await Promise.all([
    pool.query<{ definition: string }>(SEQUENCES_SQL, [object.oid]),
    pool.query<ColumnRow>(COLUMNS_SQL, [object.oid]),
    pool.query<ConstraintRow>(CONSTRAINTS_SQL, [object.oid]),
    pool.query<{ definition: string }>(INDEXES_SQL, [object.oid]),
  ])
  const describeConstraint = ({ name, definition }: ConstraintRow) =>
    `CONSTRAINT ${quote(name)} ${definition}`
  const enclose = (lines: string[]) => `(\n${lines.map((line) => `  ${line}`).join(',\n')}\n)`

  const ownConstraints = constraints.rows.filter(({ is_own }) => is_own).map(describeConstraint)
  const body = object.partition_of
    ? `PARTITION OF ${object.partition_of} ${ownConstraints.length > 0 ? `${enclose(ownConstraints)} ` : ''}${object.partition_bound}`
    : enclose([...columns.rows.map(describeColumn), ...constraints.rows.map(describeConstraint)])
  const partitioning = object.partition_key ? ` PARTITION BY ${object.partition_key}` : ''
  return [
    ...sequences.rows.map(({ definition }) => definition),
    `CREATE TABLE ${name} ${body}${partitioning};`,
    ...indexes.rows.map(({ definition }) => `${definition};`),
  ].join('\n')
}
