/*
 * Turns a catalog into the figures, rankings and findings that the overview panels show.
 * `computeDatabaseOverviewStats` is the entry: it passes the tables to one helper per ranking and
 * gathers the results in a single object. The helpers sort copies, so the catalog keeps its order.
 */
import { reportsFileSize } from '@/frontend/schema/reportsFileSize'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { findHealthFindings } from './findHealthFindings'

interface LargestTableEntry {
  table: CatalogTable
  /** Null where the source has no estimate. */
  rows: number | null
  /** The length of its bar, never quite nothing. */
  ratio: number
}

const MOST_LARGEST = 6
const MOST_HUBS = 4
const SHORTEST_BAR = 0.04

/** By rows; where no table's rows are known, by columns. */
const rankLargestTables = (tables: CatalogTable[]): LargestTableEntry[] => {
  // One known estimate is enough to rank by rows; the two measures are never mixed in one ranking.
  const hasRowEstimates = tables.some(({ rowCountEstimate }) => rowCountEstimate !== undefined)
  // The default of -1 puts tables of unknown size below those known to have 0 rows.
  const rank = ({ rowCountEstimate = -1, columns }: CatalogTable) =>
    hasRowEstimates ? rowCountEstimate : columns.length
  const largest = tables
    .toSorted((a, b) => rank(b) - rank(a) || b.columns.length - a.columns.length)
    .slice(0, MOST_LARGEST)
  // At least 1, so that a list of empty tables doesn't divide by zero; it also keeps the divisor
  // positive when there are no tables.
  const most = Math.max(1, ...largest.map(rank))
  return largest.map((table) => ({
    table,
    rows: table.rowCountEstimate ?? null,
    ratio: Math.max(SHORTEST_BAR, rank(table) / most),
  }))
}

const rankWidestTables = (tables: CatalogTable[]): CatalogTable[] =>
  tables.toSorted((a, b) => b.columns.length - a.columns.length).slice(0, MOST_HUBS)

interface EntityHubEntry {
  table: CatalogTable
  incoming: number
  outgoing: number
}

/**
 * Lower case on both sides, as a reference may be spelled differently from the table it means.
 */
const keyOf = (schema: string, name: string) => `${schema}.${name}`.toLowerCase()

const degreeOf = ({ incoming, outgoing }: EntityHubEntry) => incoming + outgoing

/** The tables with most foreign keys from and to them. */
const rankEntityHubs = (tables: CatalogTable[]): EntityHubEntry[] => {
  // Outgoing keys count even if their target isn't in the catalog. Both maps below hold these same
  // entry objects, so an increment through either shows up in the result.
  const entries = tables.map((table) => ({ table, incoming: 0, outgoing: table.foreignKeys.length }))
  const byKey = new Map(entries.map((entry) => [keyOf(entry.table.schema, entry.table.name), entry]))
  // Some sources leave the schema of a reference empty, or spell it otherwise.
  const byName = new Map(entries.map((entry) => [entry.table.name.toLowerCase(), entry]))
  // The exact schema and name are tried first, then the name alone, where the last table of that
  // name wins. A reference that matches neither is skipped.
  for (const { referencedSchema, referencedTable } of tables.flatMap(({ foreignKeys }) => foreignKeys)) {
    const referenced =
      byKey.get(keyOf(referencedSchema, referencedTable)) ?? byName.get(referencedTable.toLowerCase())
    if (referenced) referenced.incoming += 1
  }
  // `filter` makes a new array, so the in-place `sort` leaves `entries` as it was.
  return entries
    .filter((entry) => degreeOf(entry) > 0)
    .sort((a, b) => degreeOf(b) - degreeOf(a) || b.incoming - a.incoming)
    .slice(0, MOST_HUBS)
}

const sum = (tables: CatalogTable[], of: (table: CatalogTable) => number | undefined) =>
  tables.reduce((total, table) => total + (of(table) ?? 0), 0)

/**
 * Where each table reports the size of the whole file, adding them up would count the file once
 * per table, so the largest is taken: two tables of 500 bytes give 500, not 1000. Elsewhere they
 * are summed without the parts.
 */
const measureStorage = ({ tables, dialect }: SchemaCatalog) =>
  reportsFileSize(dialect)
    ? tables.reduce((most, { storageSizeBytes = 0 }) => Math.max(most, storageSizeBytes), 0)
    : sum(tables, ({ isPart, storageSizeBytes }) => (isPart ? 0 : storageSizeBytes))

/** Views are counted, but take part in no other total, ranking or finding. */
export const computeDatabaseOverviewStats = (catalog: SchemaCatalog) => {
  // Parts are left out of the row total but still count as tables, and with their columns, indexes
  // and keys. A catalog that lists no schemas is shown as having one.
  const { tables, views, schemas, procedures, functions, triggers } = catalog
  return {
    tableCount: tables.length,
    viewCount: views.length,
    schemaCount: schemas.length || 1,
    routineCount: procedures.length + functions.length + triggers.length,
    totalEstimatedRows: sum(tables, ({ isPart, rowCountEstimate }) => (isPart ? 0 : rowCountEstimate)),
    hasRowEstimates: tables.some(({ rowCountEstimate }) => rowCountEstimate !== undefined),
    totalColumns: sum(tables, ({ columns }) => columns.length),
    totalIndexes: sum(tables, ({ indexes }) => indexes.length),
    totalForeignKeys: sum(tables, ({ foreignKeys }) => foreignKeys.length),
    totalStorageBytes: measureStorage(catalog),
    largestTables: rankLargestTables(tables),
    entityHubs: rankEntityHubs(tables),
    widestTables: rankWidestTables(tables),
    healthFindings: findHealthFindings(catalog),
  }
}

/**
 * Derived from the function, so a field added there reaches the panels' props by itself.
 */
export type DatabaseOverviewStats = ReturnType<typeof computeDatabaseOverviewStats>
