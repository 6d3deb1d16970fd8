/*
 * Sorts tables into buckets by schema, domain, size or connectivity. The domain grouping first
 * links the tables through their foreign keys, then reads a purpose and a root word from each
 * name. Entity tables that share a root found clusters, and a lone entity table may join the
 * cluster its neighbors belong to. What is left over is sorted by purpose. The automatic strategy
 * uses schemas if the tables span several, and domains otherwise.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { wordsOf } from '@/shared/wordsOf'
import { bySchema, spansSchemas } from './bySchema'
import { singularizeStem, titleCaseWord, tokenizeIdentifier } from './nameWords'
import {
  type BucketDraft,
  type BucketLook,
  findSharedKeys,
  makeBuckets,
  sortByKey,
  sortInto,
} from './smartBucket'

/**
 * One node of the link graph. Nodes are compared by identity, so the sets and maps below work only
 * with the objects made in a single call of "computeFkConnectivity".
 */
interface LinkedTable {
  table: CatalogTable
  /** How many columns of other tables refer to it. */
  inDegree: number
  /** In the order in which the links were found. */
  neighbors: Set<LinkedTable>
}

/** The links among these tables alone. */
const computeFkConnectivity = (tables: readonly CatalogTable[]): LinkedTable[] => {
  // All nodes exist before the first link is drawn, since a key may refer to a table further down
  // the list.
  const linked = tables.map((table): LinkedTable => ({ table, inDegree: 0, neighbors: new Set() }))
  // A Map keeps the last entry for a key. The list is therefore reversed for "byName", so that of
  // several tables with the same bare name the first one wins.
  const byFullName = new Map(linked.map((entry) => [entry.table.fullName.toLowerCase(), entry]))
  // SQLite's keys name the schema "main", while its tables go without one.
  const byName = new Map(linked.toReversed().map((entry) => [entry.table.name.toLowerCase(), entry]))
  for (const source of linked) {
    for (const { referencedSchema, referencedTable } of source.table.foreignKeys) {
      const fullName = referencedSchema ? `${referencedSchema}.${referencedTable}` : referencedTable
      // With a key to "main.orders" and a table listed as "orders", the full name misses and the
      // bare name hits.
      const target = byFullName.get(fullName.toLowerCase()) ?? byName.get(referencedTable.toLowerCase())
      // Links to tables outside the list and from a table to itself are left out.
      if (!target || target === source) continue
      // Counts keys, while the sets count tables: two keys from Orders to Customers add 2 here but
      // make Orders a neighbor only once.
      target.inDegree++
      target.neighbors.add(source)
      source.neighbors.add(target)
    }
  }
  return linked
}

const TABLE_PREFIX_RE = /^(?:tbl|t|dim|fact|fct|lkp|lu|ref|sys|app|core)_/i

const STAGING_TOKENS = new Set(
  wordsOf('stg stage staging temp tmp import raw landing scratch work etl load buffer'),
)
const AUDIT_TOKENS = new Set(
  wordsOf(`log logs audit aud history hist event events tracking track archive changelog activity error errors
    trace telemetry`),
)
const LOOKUP_TOKENS = new Set(
  wordsOf(`lookup lkp lu type types status statuses code codes ref reference enum category categories kind kinds
    reason reasons state states country countries currency currencies region regions role roles tier tiers level
    levels priority priorities unit units schedule schedules breed breeds color colors`),
)

const PURPOSES = {
  lookup: { label: 'Lookup & Reference', subtitle: 'Reference & dimension tables', icon: 'database' },
  audit: { label: 'Audit & Logs', subtitle: 'History, logs & tracking', icon: 'shield' },
  staging: { label: 'Staging & Temp', subtitle: 'Import, staging & scratch tables', icon: 'cog' },
  entity: { label: 'Core / Other Tables', subtitle: 'Standalone entities', icon: 'folder' },
} satisfies Record<string, BucketLook>

/**
 * A table with two incoming keys, none of its own and 500 rows qualifies. An unknown row count is
 * taken as infinite, so it never does.
 */
const isSmallDimension = ({ table, inDegree }: LinkedTable): boolean =>
  inDegree >= 2 && table.foreignKeys.length === 0 && (table.rowCountEstimate ?? Infinity) <= 500

/**
 * The first purpose that fits wins: "stg_OrderLog" is staging although "log" would make it audit.
 * The root comes from the first word after the prefix, so "tbl_OrderItems" has the root "order".
 */
const readName = (linked: LinkedTable): { purpose: keyof typeof PURPOSES; root: string } => {
  const name = linked.table.name.replace(TABLE_PREFIX_RE, '')
  const tokens = tokenizeIdentifier(name)
  const has = (words: Set<string>) => tokens.some((token) => words.has(token))
  const root = singularizeStem(tokens[0] ?? name)
  // The pattern catches names without a word break, such as "tmporders", which is a single token
  // and so not in the set. The audit test below does the same at the end of a name, as in
  // "orderhistory".
  if (has(STAGING_TOKENS) || /^(?:stg|tmp|temp)/i.test(name)) return { purpose: 'staging', root }
  if (has(AUDIT_TOKENS) || /(?:audit|history|logs?|tracking|archive)$/i.test(name))
    return { purpose: 'audit', root }
  // The prefix is tested on the full name, because "lkp_", "lu_" and "ref_" are already gone from
  // "name".
  const isLookup =
    isSmallDimension(linked) || /^(?:lkp|lu|ref)_/i.test(linked.table.name) || has(LOOKUP_TOKENS)
  return { purpose: isLookup ? 'lookup' : 'entity', root }
}

/** On a tie, the root that reached the highest count first. */
const findMostFrequent = (roots: readonly string[]): string | undefined => {
  const votes = new Map<string, number>()
  let best: { root: string; count: number } | undefined
  for (const root of roots) {
    const count = (votes.get(root) ?? 0) + 1
    votes.set(root, count)
    // Only a higher count replaces the best: "a, b, b, a" gives b, which reaches 2 first.
    if (count > (best?.count ?? 0)) best = { root, count }
  }
  return best?.root
}

/** Tables that begin with the same word form a cluster; a table alone joins the one it is linked to most. */
const groupTablesByDomain = (tables: readonly CatalogTable[]): BucketDraft<CatalogTable>[] => {
  const named = computeFkConnectivity(tables).map((linked) => ({ linked, ...readName(linked) }))
  const entities = named.filter(({ purpose }) => purpose === 'entity')
  // Keyed by node so that neighbors can be looked up in it, whereas "clusterOf" is keyed by table,
  // which is what the buckets hold.
  const founders = new Map(
    [...findSharedKeys(entities, ({ root }) => root)].map(([{ linked }, root]) => [linked, root]),
  )
  const clusterOf = new Map([...founders].map(([{ table }, root]) => [table, root]))
  for (const { linked } of entities) {
    if (founders.has(linked)) continue
    // Votes come from founders only, not from tables that joined in this loop; otherwise the
    // result would depend on the order of the list. A neighbor outside the clusters gives no vote.
    const root = findMostFrequent([...linked.neighbors].flatMap((neighbor) => founders.get(neighbor) ?? []))
    if (root !== undefined) clusterOf.set(linked.table, root)
  }
  // The exact complement of the clusters, so each table ends up either in a cluster or under its
  // purpose. An entity table without a vote lands here.
  const others = named.filter(({ linked }) => !clusterOf.has(linked.table))
  return [
    ...sortByKey(
      [...clusterOf.keys()],
      (table) => clusterOf.get(table),
      (root) => ({ label: `${titleCaseWord(root)} & Related`, subtitle: 'Domain cluster', icon: 'layers' }),
    ),
    ...sortInto(PURPOSES, others, ({ purpose }) => purpose).map((draft) => ({
      ...draft,
      items: draft.items.map(({ linked }) => linked.table),
    })),
  ]
}

const SIZES = {
  large: { label: 'Large (100k+ rows)', colorToken: 'series1', icon: 'database' },
  medium: { label: 'Medium (1k–100k rows)', colorToken: 'series3', icon: 'database' },
  small: { label: 'Small (< 1k rows)', colorToken: 'series4', icon: 'layers' },
  unknown: { label: 'Empty / Unknown', colorToken: 'series8', icon: 'folder' },
} satisfies Record<string, BucketLook>

const groupTablesBySize = (tables: readonly CatalogTable[]) =>
  sortInto(SIZES, tables, ({ rowCountEstimate: rows = 0 }) => {
    if (rows >= 100_000) return 'large'
    if (rows >= 1_000) return 'medium'
    return rows > 0 ? 'small' : 'unknown'
  })

const DEGREES = {
  hub: { label: 'Hub Tables (3+ FKs)', colorToken: 'series1', icon: 'landmark' },
  connected: { label: 'Connected (1–2 FKs)', colorToken: 'series3', icon: 'layers' },
  standalone: { label: 'Standalone', colorToken: 'series8', icon: 'folder' },
} satisfies Record<string, BucketLook>

const groupTablesByConnectivity = (tables: readonly CatalogTable[]) => {
  const inDegrees = new Map(computeFkConnectivity(tables).map(({ table, inDegree }) => [table, inDegree]))
  return sortInto(DEGREES, tables, (table) => {
    // Keys in both directions count: one of its own and two incoming make 3, a hub. A key to the
    // table itself counts once, as one of its own.
    const degree = table.foreignKeys.length + (inDegrees.get(table) ?? 0)
    if (degree >= 3) return 'hub'
    return degree > 0 ? 'connected' : 'standalone'
  })
}

const groupTablesBySchema = (tables: readonly CatalogTable[]) => bySchema(tables, 'Grouped by schema')

export const groupTables = (tables: readonly CatalogTable[], strategy?: string) =>
  makeBuckets('tables', strategy, {
    auto: () => (spansSchemas(tables) ? groupTablesBySchema(tables) : groupTablesByDomain(tables)),
    domain: () => groupTablesByDomain(tables),
    schema: () => groupTablesBySchema(tables),
    size: () => groupTablesBySize(tables),
    connectivity: () => groupTablesByConnectivity(tables),
  })
