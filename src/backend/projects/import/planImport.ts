/*
 * Works out what an import will write, without writing it. Connections are planned first, since
 * every other item is kept or dropped by its connection. placeItems then gives saved queries,
 * insights and worksheets their ids and times here, and the resulting id maps are used to relink
 * references, favourites, library entries and table view preferences. createImportPlanner wraps
 * this for sealed payloads: it unseals the lists, plans, looks for newer work that would be
 * replaced, and seals the lists again.
 */
import { firstOfEach } from '@/backend/projects/format/portableValues'
import { computeProjectSummaryCounts, type ProjectPayload } from '@/backend/projects/format/projectDocument'
import { type SealedPayload, sealLists, unsealLists } from '@/backend/projects/format/sealedPayload'
import { type SealedWorkbook, unseal } from '@/backend/worksheets/sealedWorkbook'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { isSameData } from '@/shared/isSameData'
import {
  type ExplorerFavoritesMap,
  type FavoriteKind,
  type FavoriteRef,
  parseFavoriteRefs,
} from '@/shared/library/favoriteRef'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { assignmentIdentity } from '@/shared/library/libraryItemKey'
import type { ProjectImportMode } from '@/shared/projects/projectImport'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { ExistingItems, ExistingItemsSnapshot } from './conflicts'
import {
  type ConnectionPlanOptions,
  type PlannedConnection,
  planConnections,
  targetIdOf,
} from './planConnections'

/** From an id in the file to the id here. */
type IdMap = ReadonlyMap<string, string>

/**
 * One map for each kind of item, because the same id may occur in two kinds and lead to different
 * items.
 */
type IdMaps = Record<'connections' | 'savedQueries' | 'insights' | 'worksheets' | 'backgrounds', IdMap>

interface ImportPlanOptions extends ConnectionPlanOptions {
  /**
   * Stands in for the save time of an item that has none in the file.
   */
  exportedAt: string
  customBackgroundIdMap: IdMap
  /** Absent as long as the user hasn't been asked. */
  keptItemIds?: readonly string[]
}

interface Item {
  id: string
  connectionId: string
  createdAt: string
  updatedAt: string
}

/**
 * The items of imported connections, with their ids here. They count as saved just now but keep their order:
 * lists are sorted by time, and a tile prefers an insight that was saved after its dashboard.
 */
const placeItems = <Placed extends Item>(
  items: readonly Placed[],
  existing: ExistingItems,
  connectionIds: IdMap,
  { mode, now, keptItemIds = [] }: ImportPlanOptions,
) => {
  // Times are compared as text, which gives the right order as long as they are ISO strings of the
  // same form. Items with equal times share one rank.
  const times = [...new Set(items.map(({ updatedAt }) => updatedAt))].sort().reverse()
  // Each rank is one millisecond older than the one before. With now at 12:00:00.000, the newest
  // items get 12:00:00.000 and the next ones 11:59:59.999.
  const stamps = new Map(times.map((time, age) => [time, new Date(Date.parse(now) - age).toISOString()]))
  const ids = new Map<string, string>()
  const placed = items.flatMap((item): Placed[] => {
    const connectionId = connectionIds.get(item.connectionId)
    // An item whose connection isn't imported is dropped without an entry in ids, so nothing is
    // relinked to it. Of items with the same id, the first wins.
    if (!connectionId || ids.has(item.id)) return []
    const id = targetIdOf(item.id, mode)
    // Must come before the check for kept items: a kept item isn't written, but references to it
    // still have to find it.
    ids.set(item.id, id)
    // The kept ids are ids here. In copy mode each id is newly made, so none of them matches.
    if (keptItemIds.includes(id)) return []
    return [
      {
        ...item,
        id,
        connectionId,
        createdAt: existing.get(id)?.createdAt ?? item.createdAt,
        updatedAt: stamps.get(item.updatedAt) ?? now,
      },
    ]
  })
  return { ids, placed }
}

/** The members by which sources, tiles, metrics, drill targets and backgrounds name another item. */
const REFERENCES = new Map<string, keyof IdMaps>([
  ['savedQueryId', 'savedQueries'],
  ['insightId', 'insights'],
  ['sourceInsightId', 'insights'],
  ['worksheetId', 'worksheets'],
  ['customAssetId', 'backgrounds'],
])

/** A reference to something outside the file stays as it is. */
const followReferences = <Value extends object>(value: Value, maps: IdMaps): Value =>
  JSON.parse(JSON.stringify(value), (member, id: unknown) => {
    // The reviver sees members at any depth and goes by their name alone. Looking names up in a
    // Map keeps one like "constructor" from matching something inherited.
    const collection = REFERENCES.get(member)
    // Values that aren't strings, and ids without an entry, fall through to the value itself, so
    // 0, false and null survive.
    return (collection && typeof id === 'string' && maps[collection].get(id)) || id
  })

const linkInsight = (insight: InsightRecord, maps: IdMaps, mode: ProjectImportMode): InsightRecord => {
  // In copy mode each tile gets an id of its own, even where the file repeats one. In a merge
  // repeated ids stay equal, and the next step sorts them out.
  const tiles = insight.tiles?.map((tile) => ({ ...tile, id: targetIdOf(tile.id, mode) }))
  // A tile can name another insight, so this may run only when all insights have their ids.
  return followReferences({ ...insight, tiles: tiles && firstOfEach(tiles, ({ id }) => id) }, maps)
}

const linkWorkbook = (
  workbook: SealedWorkbook,
  maps: IdMaps,
  connections: PlannedConnection[],
): SealedWorkbook => ({
  ...workbook,
  sheets: workbook.sheets.map((sheet) => {
    const binding = sheet.sourceBinding
    if (!binding) return sheet
    // A sheet can be bound to a connection that isn't imported. It then falls back to the
    // workbook's connection, which is already an id here.
    const connectionId = maps.connections.get(binding.connectionId) ?? workbook.connectionId
    // Two connections of the file can share one profile id after a merge. The last is taken, as in
    // the list of profiles to write, so the name matches the stored one.
    const connectionName =
      connections.findLast(({ profile }) => profile.id === connectionId)?.profile.name ?? ''
    // Only the binding goes through the JSON copy; the rest of the sheet is passed on untouched.
    // The connection is set by hand, because connectionId isn't among the followed references.
    return { ...sheet, sourceBinding: { ...followReferences(binding, maps), connectionId, connectionName } }
  }),
})

/** The lists of imported connections, each with its connection's id here. */
const ofImported = <Entry>(byConnection: Record<string, Entry[]> | undefined, maps: IdMaps) =>
  Object.entries(byConnection ?? {}).flatMap(([importedId, entries]) => {
    // Two ids of the file may lead to the same connection, so callers can meet one connectionId
    // twice.
    const connectionId = maps.connections.get(importedId)
    return connectionId ? [{ connectionId, entries }] : []
  })

/** The kinds of favourites and the categories that name an item by its id. Schema objects go by their names. */
const KEYED_BY_ID: Partial<Record<FavoriteKind | LibraryCategory, keyof IdMaps>> = {
  savedQuery: 'savedQueries',
  savedQueries: 'savedQueries',
  insight: 'insights',
  insights: 'insights',
  worksheet: 'worksheets',
  worksheets: 'worksheets',
  localFile: 'connections',
}

/** Undefined for an item that isn't imported. */
const followKey = (kind: FavoriteKind | LibraryCategory, key: string, maps: IdMaps): string | undefined => {
  const collection = KEYED_BY_ID[kind]
  return collection ? maps[collection].get(key) : key
}

const planFavorites = (payload: ProjectPayload<SealedWorkbook>, maps: IdMaps): ExplorerFavoritesMap => {
  const favorites = new Map<string, FavoriteRef[]>()
  for (const { connectionId, entries } of ofImported(payload.favoritesByConnection, maps)) {
    // The id is undefined for an item that isn't imported, so the list has to pass through
    // parseFavoriteRefs before it is used.
    const followed = entries.map(({ kind, id }) => ({ kind, id: followKey(kind, id, maps) }))
    // In a merge, two connections of the file can become the same one.
    const refs = parseFavoriteRefs([...(favorites.get(connectionId) ?? []), ...followed])
    if (refs.length > 0) favorites.set(connectionId, refs)
  }
  return Object.fromEntries(favorites)
}

const planLibrary = (
  payload: ProjectPayload<SealedWorkbook>,
  maps: IdMaps,
  { mode, now }: ImportPlanOptions,
) => {
  // Keyed by the group's id in the file, while the value holds its id here, because assignments
  // still name the old one. All groups must be in before the assignments are resolved.
  const groups = new Map<string, LibraryGroup>()
  for (const { connectionId, entries } of ofImported(payload.libraryGroupsByConnection, maps)) {
    for (const group of entries)
      groups.set(group.id, { ...group, id: targetIdOf(group.id, mode), connectionId, updatedAt: now })
  }
  const assignments = ofImported(payload.libraryAssignmentsByConnection, maps).flatMap(
    ({ connectionId, entries }) =>
      entries.flatMap(({ category, assignedAt, ...imported }): LibraryAssignment[] => {
        const group = groups.get(imported.groupId)
        const itemKey = followKey(category, imported.itemKey, maps)
        // An assignment survives only if its item is known and its group belongs to the same
        // connection and category. One that puts an insight into a group for saved queries is
        // dropped.
        if (!itemKey || group?.connectionId !== connectionId || group.category !== category) return []
        return [{ connectionId, category, itemKey, groupId: group.id, assignedAt }]
      }),
  )
  // Items are identified by connection, category and key, so one that is assigned twice, for
  // example after two connections became one, ends up in a single group.
  return {
    libraryGroups: [...groups.values()],
    libraryAssignments: firstOfEach(assignments, (own) =>
      assignmentIdentity(own.connectionId, own.category, own.itemKey),
    ),
  }
}

/** All that an import will write, decided before the first write. */
export const planProjectImport = (
  payload: ProjectPayload<SealedWorkbook>,
  existing: ExistingItemsSnapshot,
  options: ImportPlanOptions,
) => {
  const connections = planConnections(payload.connections, existing.connections, options)
  const connectionIds = new Map(connections.map(({ importedId, profile }) => [importedId, profile.id]))
  const savedQueries = placeItems(payload.savedQueries, existing.savedQueries, connectionIds, options)
  const insights = placeItems(payload.insights, existing.insights, connectionIds, options)
  const worksheets = placeItems(payload.worksheets, existing.worksheets, connectionIds, options)
  // Linking has to wait until all five maps are complete, since references cross from one kind to
  // another.
  const maps: IdMaps = {
    connections: connectionIds,
    savedQueries: savedQueries.ids,
    insights: insights.ids,
    worksheets: worksheets.ids,
    backgrounds: options.customBackgroundIdMap,
  }
  const library = planLibrary(payload, maps, options)
  const planned = {
    savedQueries: savedQueries.placed,
    insights: insights.placed.map((insight) => linkInsight(insight, maps, options.mode)),
    worksheets: worksheets.placed.map((workbook) => linkWorkbook(workbook, maps, connections)),
    favoritesByConnection: planFavorites(payload, maps),
    tableViewPrefs: payload.tableViewPrefs.flatMap((entry) => {
      const connectionId = connectionIds.get(entry.connectionId)
      return connectionId ? [{ ...entry, connectionId }] : []
    }),
  }
  // When two connections merge into the same profile, the later one replaces the earlier, so each
  // id is written once.
  const profiles = [...new Map(connections.map(({ profile }) => [profile.id, profile])).values()]
  // Counts what will be written, so items that were dropped or kept as they are here don't appear.
  const summaryCounts = computeProjectSummaryCounts({
    ...planned,
    connections: profiles,
    libraryGroupsByConnection: { all: library.libraryGroups },
  })
  // Both lists are needed: connections tells which profiles are new and which keep their secrets,
  // profiles holds what is stored.
  return { mode: options.mode, connections, profiles, ...planned, ...library, summaryCounts }
}

const COLLECTIONS = ['savedQueries', 'insights', 'worksheets'] as const

type Content = SavedQuery | InsightRecord | WorkbookDocument

type ReadStored = (collection: (typeof COLLECTIONS)[number], id: string) => Content | null

/** What somebody would miss: not when it was saved or its rows were read, nor the connection's name. */
const workIn = (content: Content | null) =>
  content && {
    ...content,
    updatedAt: '',
    ...('sheets' in content && {
      sheets: content.sheets.map(({ sourceBinding, ...sheet }) => ({
        ...sheet,
        sourceBinding: sourceBinding && { ...sourceBinding, capturedAt: '', connectionName: '' },
      })),
    }),
  }

/** What was saved here after the project's version, and would be replaced with something else. */
const findNewerHere = (
  plan: ReturnType<typeof planProjectImport>,
  payload: ProjectPayload<SealedWorkbook>,
  existing: ExistingItemsSnapshot,
  { exportedAt }: ImportPlanOptions,
  readStored: ReadStored,
) =>
  COLLECTIONS.flatMap((collection) => {
    // The file's own times are needed, because the planned items already carry the new stamps.
    const savedAt = new Map(payload[collection].map(({ id, updatedAt }) => [id, updatedAt]))
    return plan[collection].flatMap((planned) => {
      const here = existing[collection].get(planned.id)
      // Nothing is found in copy mode, where the planned ids are new. In a merge with a project
      // version from 10:00, an item saved here at 10:00 or before passes, and one from 11:00 has
      // its content compared.
      if (!here || here.updatedAt <= (savedAt.get(planned.id) || exportedAt)) return []
      // Unsealing and reading the stored item wait until the times have shown that a comparison is
      // needed.
      const content = 'sheets' in planned ? unseal(planned) : planned
      // The planned item already has the ids and createdAt from here, so neither makes equal work
      // look different.
      const isSame = isSameData(workIn(content), workIn(readStored(collection, here.id)))
      return isSame ? [] : { id: here.id, name: here.name }
    })
  })

/** For the program itself, which only passes on what may be large. */
export const createImportPlanner =
  (readStored: ReadStored) =>
  (sealed: SealedPayload, existing: ExistingItemsSnapshot, options: ImportPlanOptions) => {
    const payload = unsealLists(sealed)
    const plan = planProjectImport(payload, existing, options)
    // An empty list also counts as an answer: the user was asked and chose to keep nothing, so the
    // newer items are replaced.
    const newerHere = options.keptItemIds ? [] : findNewerHere(plan, payload, existing, options, readStored)
    return { ...sealLists(plan), newerHere }
  }

export type ProjectImportPlan = ReturnType<ReturnType<typeof createImportPlanner>>
