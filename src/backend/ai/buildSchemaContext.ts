/*
 * Turns a schema catalog into the text that describes a database to a model, along with a preview
 * of what is sent. Tables and views are ranked by relevance and written as simplified `CREATE`
 * statements until a limit on count or estimated tokens is reached. Those left over are listed by
 * name, so the model still learns that they exist. The query and its error travel in fields of
 * their own, outside the schema text.
 */
import type { SchemaContextOptions, SchemaContextPreview } from '@/shared/ai/schemaContext'
import type {
  CatalogColumn,
  CatalogTable,
  ForeignKeyTarget,
  SchemaCatalog,
} from '@/shared/data/schemaCatalog'
import { createRelevanceScorer } from './tableRelevance'

const DEFAULT_MAX_TABLES = 60
const DEFAULT_MAX_TOKENS = 8000
const MAX_FURTHER_NAMES = 120

/**
 * A rough measure of four characters to a token, rounded up. The default budget of 8000 thus
 * allows about 32,000 characters.
 */
const estimateTokens = (text: string): number => Math.ceil(text.length / 4)

const qualify = (schema: string, name: string) => (schema ? `${schema}.${name}` : name)

const findKeyTarget = (
  { foreignKeys }: CatalogTable,
  { name }: CatalogColumn,
): ForeignKeyTarget | undefined => {
  // Names are compared without regard to case. If several keys start from the same column, the
  // last one wins.
  const key = foreignKeys.findLast(({ column }) => column.toLowerCase() === name.toLowerCase())
  return key && { schema: key.referencedSchema, table: key.referencedTable, column: key.referencedColumn }
}

const formatColumnDdl = (column: CatalogColumn, target: ForeignKeyTarget | undefined): string => {
  // A primary key gets no additional `NOT NULL`, and a nullable column gets no mark at all.
  const mark = column.isPrimaryKey ? ' PRIMARY KEY' : column.nullable ? '' : ' NOT NULL'
  const reference = target ? ` REFERENCES ${qualify(target.schema, target.table)}(${target.column})` : ''
  return `  ${column.name} ${column.dataType}${mark}${reference}`
}

/** Never the source's own DDL: its defaults, checks and view bodies can hold values. */
const serializeTablePseudoDdl = (table: CatalogTable): string => {
  const kind = table.kind === 'view' ? 'VIEW' : 'TABLE'
  // A target recorded on the column itself takes precedence over the table's list of foreign keys.
  const lines = table.columns.map((column) =>
    formatColumnDdl(column, column.foreignKeyTarget ?? findKeyTarget(table, column)),
  )
  return `CREATE ${kind} ${qualify(table.schema, table.name)} (\n${lines.join(',\n')}\n);`
}

const rank = (tables: CatalogTable[], options: SchemaContextOptions): CatalogTable[] => {
  const scoreTableRelevance = createRelevanceScorer(options)
  // Each table is scored once, before sorting. Equal scores fall back to the full name, so the
  // order doesn't depend on the catalog's. The sort works on a new array and leaves the catalog
  // alone.
  return tables
    .map((table) => ({ table, score: scoreTableRelevance(table) }))
    .sort((a, b) => b.score - a.score || a.table.fullName.localeCompare(b.table.fullName))
    .map(({ table }) => table)
}

/** The statements of as many tables as the budget holds, and of the first whatever its size. */
const writeWithinBudget = (
  ranked: CatalogTable[],
  { maxTables = DEFAULT_MAX_TABLES, maxTokens = DEFAULT_MAX_TOKENS }: SchemaContextOptions,
): Map<CatalogTable, string> => {
  const written = new Map<CatalogTable, string>()
  let tokens = 0
  for (const table of ranked) {
    if (written.size >= maxTables) break
    const statement = serializeTablePseudoDdl(table)
    tokens += estimateTokens(statement)
    // The statement at hand is already in the sum. With 7900 tokens written, one of 200 makes 8100
    // and ends the walk, even if a smaller table follows. Going on would let less relevant tables
    // displace a better one.
    if (written.size > 0 && tokens > maxTokens) break
    written.set(table, statement)
  }
  return written
}

const nameFurtherTables = (tables: CatalogTable[]): string => {
  const names = tables.slice(0, MAX_FURTHER_NAMES).map(({ fullName }) => fullName)
  // With 200 tables left over, 120 are named and the last entry reads "… (+80 more)".
  if (tables.length > names.length) names.push(`… (+${tables.length - names.length} more)`)
  return `-- Additional tables/views in database (${tables.length} not expanded): ${names.join(', ')}`
}

/** All that a model is told about a database. */
export const buildSchemaContext = (
  { connectionId, databaseName, dialect, tables, views }: SchemaCatalog,
  options: SchemaContextOptions = {},
): SchemaContextPreview => {
  const candidates = [...tables, ...views]
  const written = writeWithinBudget(rank(candidates, options), options)
  // Tables are told apart by object identity, so two with the same name aren't confused. The
  // leftovers keep catalog order, not rank.
  const further = candidates.filter((table) => !written.has(table))
  const schemaDdl = [
    `-- Database: ${databaseName} (Dialect: ${dialect})\n-- Privacy: Schema metadata only. Zero row data or credentials included.`,
    ...(written.size > 0 ? written.values() : ['-- No tables or views available in schema catalog.']),
    ...(further.length > 0 ? [nameFurtherTables(further)] : []),
  ].join('\n\n')

  // Blank SQL counts as none, and then its title is left out too. An error is reported even
  // without a query. The SQL adds to `estimatedTokens`, but takes nothing from the budget for
  // tables.
  const sql = options.currentSql?.trim() ?? ''
  const error = options.currentSqlError?.trim()
  return {
    connectionId,
    databaseName,
    dialect,
    tableCount: written.size,
    totalTableCount: candidates.length,
    estimatedTokens: estimateTokens(schemaDdl) + estimateTokens(sql),
    schemaDdl,
    containsRowData: false,
    ...(sql && {
      includedQueryTitle: options.currentSqlTitle?.trim() || 'Active Query',
      includedQuerySql: sql,
    }),
    ...(error && { includedQueryError: error }),
  }
}
