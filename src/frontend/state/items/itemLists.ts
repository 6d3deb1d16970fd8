/*
 * Turns the raw records of the stores into lists of explorer items, one list per section. It is a
 * pure function of its sources: the role's capabilities empty whole lists, and a missing catalog
 * leaves the schema lists empty. Every list is present in the result, so callers can index it
 * without a check.
 */
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { ExplorerItem } from './explorerItem'

/**
 * Local files are no library category, so they are added here. The Record below then demands a
 * list for each name.
 */
type ItemList = LibraryCategory | 'localFiles'

export type ItemLists = Record<ItemList, ExplorerItem[]>

export interface ItemSources {
  savedInsights: readonly InsightRecord[]
  savedWorksheets: readonly WorksheetSummary[]
  worksheetDrafts: readonly WorksheetSummary[]
  savedQueries: readonly SavedQuery[]
  catalog: SchemaCatalog | null
  connections: readonly ConnectionProfile[]
  capabilities: RoleCapabilities
}

/**
 * A sample is left out even when its type is file-based. The filter looks at all connections
 * given, not just the active one.
 */
const getLocalFileConnections = (connections: readonly ConnectionProfile[]): ConnectionProfile[] =>
  connections.filter(({ type, isSample }) => isFileBasedDataSource(type) && !isSample)

/** Everything there is, in the order of its source. What the role hides is left out. */
export const buildItemLists = ({
  savedInsights,
  savedWorksheets,
  worksheetDrafts,
  savedQueries,
  catalog,
  connections,
  capabilities,
}: ItemSources): ItemLists => {
  // The three routine lists share one capability. Each item takes its kind from the routine
  // itself, not from the name of the list.
  const routines = (list: 'procedures' | 'functions' | 'triggers'): ExplorerItem[] =>
    capabilities.showProgrammability
      ? (catalog?.[list] ?? []).map((routine) => ({ kind: routine.kind, routine }))
      : []
  // Drafts come before saved worksheets. Saved queries, tables, views and local files do not
  // depend on the capabilities.
  return {
    insights: capabilities.showInsights ? savedInsights.map((insight) => ({ kind: 'insight', insight })) : [],
    worksheets: capabilities.showWorksheets
      ? [...worksheetDrafts, ...savedWorksheets].map((worksheet) => ({ kind: 'worksheet', worksheet }))
      : [],
    savedQueries: savedQueries.map((query) => ({ kind: 'savedQuery', query })),
    tables: (catalog?.tables ?? []).map((table) => ({ kind: 'table', table })),
    views: (catalog?.views ?? []).map((view) => ({ kind: 'view', view })),
    procedures: routines('procedures'),
    functions: routines('functions'),
    triggers: routines('triggers'),
    localFiles: getLocalFileConnections(connections).map((fileConn) => ({ kind: 'localFile', fileConn })),
  }
}
