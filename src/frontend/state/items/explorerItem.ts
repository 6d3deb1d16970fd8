/*
 * Gives the explorer and the library one way to read items of different kinds. The kind decides
 * which field holds the record, and the other functions go through that record instead of telling
 * the kinds apart themselves. Routines mostly take a way of their own, as several can share a name
 * and differ in their signature.
 */
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import {
  type CatalogRoutine,
  type CatalogTable,
  getRoutineKey,
  getRoutineLabel,
} from '@/shared/data/schemaCatalog'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { FavoriteKind, FavoriteRef } from '@/shared/library/favoriteRef'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

/** Anything that the explorer and the library list, and that can be a favourite. */
export type ExplorerItem =
  | { kind: 'insight'; insight: InsightRecord }
  | { kind: 'worksheet'; worksheet: WorksheetSummary }
  | { kind: 'savedQuery'; query: SavedQuery }
  | { kind: 'table'; table: CatalogTable }
  | { kind: 'view'; view: CatalogTable }
  | { kind: 'procedure'; routine: CatalogRoutine }
  | { kind: 'function'; routine: CatalogRoutine }
  | { kind: 'trigger'; routine: CatalogRoutine }
  | { kind: 'localFile'; fileConn: ConnectionProfile }

/**
 * The default stands for the three kinds of routine, which share one field. A new kind without
 * that field fails to compile here until it gets its own case.
 */
export const getItemRecord = (item: ExplorerItem) => {
  switch (item.kind) {
    case 'insight':
      return item.insight
    case 'worksheet':
      return item.worksheet
    case 'savedQuery':
      return item.query
    case 'table':
      return item.table
    case 'view':
      return item.view
    case 'localFile':
      return item.fileConn
    default:
      return item.routine
  }
}

/** Without its schema. */
export const getItemName = (item: ExplorerItem): string =>
  'routine' in item && item.routine.isOverloaded
    ? `${item.routine.name}${item.routine.signature}`
    : getItemRecord(item).name

/**
 * Unlike the name, this prefers the full name where the record has one.
 */
export const getItemLabel = (item: ExplorerItem): string => {
  if ('routine' in item) return getRoutineLabel(item.routine)
  const record = getItemRecord(item)
  return 'fullName' in record ? record.fullName : record.name
}

/** The key of its favourite, group and recency. */
export const getItemId = (item: ExplorerItem): string => {
  // Routines go first: their key comes from the catalog's own helper, not from a full name or id.
  if ('routine' in item) return getRoutineKey(item.routine)
  const record = getItemRecord(item)
  // An id taken from the full name changes when that name does.
  return 'fullName' in record ? record.fullName : record.id
}

/** When a saved item last changed. */
export const getUpdatedAt = (item: ExplorerItem): string | undefined => {
  // Undefined means that this kind of record keeps no such time, not that it never changed.
  const record = getItemRecord(item)
  return 'updatedAt' in record ? record.updatedAt : undefined
}

/**
 * Kind and id count together, so an equal id under another kind is a different favourite.
 */
export const getFavoriteRef = (item: ExplorerItem): FavoriteRef => ({ kind: item.kind, id: getItemId(item) })

/**
 * The satisfies clause asks for an entry for each kind, and as const keeps the exact values. The
 * return type below can thus follow the kind: "table" gives "tables" and "localFile" gives null,
 * with no check needed by the caller.
 */
const categories = {
  insight: 'insights',
  worksheet: 'worksheets',
  savedQuery: 'savedQueries',
  table: 'tables',
  view: 'views',
  procedure: 'procedures',
  function: 'functions',
  trigger: 'triggers',
  localFile: null,
} as const satisfies Record<FavoriteKind, LibraryCategory | null>

/** Null: the library doesn't keep such items. */
export const getItemCategory = <Kind extends FavoriteKind>({
  kind,
}: {
  kind: Kind
}): (typeof categories)[Kind] => categories[kind]
