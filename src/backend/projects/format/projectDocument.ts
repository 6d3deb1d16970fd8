/*
 * Defines the shape and limits of a project file, and derives what the file states about its
 * payload: the content hash and the summary counts. The hash is taken from a canonical text whose
 * keys are sorted at every level, and so a payload can be formatted anew without changing it. The
 * counts need only a few members of each item, which lets slimmer records be counted too.
 */
import { createHash } from 'node:crypto'
import type { BundledBackground } from '@/shared/appearance/background'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { isRecord } from '@/shared/isRecord'
import type { ExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import type { ProjectSummaryCounts, ProjectTableViewPref } from '@/shared/projects/projectExport'
import type { ProjectOptions } from '@/shared/projects/projectInspection'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'

export const PROJECT_FILE_FORMAT_ID = 'ombrith-project'
export const PROJECT_SCHEMA_VERSION = 1

export const PROJECT_MAX_JSON_BYTES = 50 * 1024 * 1024
export const PROJECT_MAX_CONNECTIONS = 100
export const PROJECT_MAX_ITEMS_PER_COLLECTION = 5000
export const PROJECT_MAX_BUNDLED_BACKGROUNDS = 20
/**
 * This is 1,572,864 bytes. Three images of this size fit into the total of 5 MiB, a fourth
 * doesn't, so the total can be reached well before the number of images is.
 */
export const PROJECT_MAX_BUNDLED_BACKGROUND_SINGLE_BYTES = 1.5 * 1024 * 1024
export const PROJECT_MAX_BUNDLED_BACKGROUNDS_TOTAL_BYTES = 5 * 1024 * 1024
export const PROJECT_MAX_BUNDLED_BACKGROUND_DIMENSION = 4096

/** No map holds an empty list, and an optional map is absent instead of empty. */
export interface ProjectPayload<Workbook = WorkbookDocument> {
  connections: PortableConnection[]
  savedQueries: SavedQuery[]
  insights: InsightRecord[]
  worksheets: Workbook[]
  favoritesByConnection: ExplorerFavoritesMap
  tableViewPrefs: ProjectTableViewPref[]
  libraryGroupsByConnection?: Record<string, LibraryGroup[]>
  libraryAssignmentsByConnection?: Record<string, LibraryAssignment[]>
  /** By the id under which the insights name them. */
  bundledBackgrounds?: Record<string, BundledBackground>
}

/** A project file, in the order in which it is written. */
export interface ProjectFileDocument {
  format: typeof PROJECT_FILE_FORMAT_ID
  schemaVersion: typeof PROJECT_SCHEMA_VERSION
  projectId: string
  name: string
  description?: string
  exportedAt: string
  appVersion: string
  sourcePlatform: string
  /**
   * The type admits no other value, so a document that claims to hold credentials doesn't compile.
   */
  credentialsIncluded: false
  options: ProjectOptions
  /** For people who look into the file. A reader counts for itself. */
  summaryCounts: ProjectSummaryCounts
  /** Of the payload alone. */
  integrity: { algorithm: 'sha256'; contentHash: string }
  payload: ProjectPayload
}

/**
 * Turns {} into undefined, which JSON.stringify leaves out, and returns any other map itself, not
 * a copy. It doesn't look into the lists: { c: [] } counts as filled.
 */
export const unlessEmpty = <Value>(map: Record<string, Value>): Record<string, Value> | undefined =>
  Object.keys(map).length > 0 ? map : undefined

/** JavaScript always puts keys like "2" first, in numeric order. The canonical form expects the same. */
const canonicalizeValue = (value: unknown): unknown => {
  // The order of a list is part of its content, so only the elements are canonicalized.
  if (Array.isArray(value)) return value.map(canonicalizeValue)
  if (!isRecord(value)) return value
  // Without a comparator, sort goes by UTF-16 units and not by the locale, so the text is the same
  // on every machine: "Name" comes before "name".
  const keys = Object.keys(value).sort()
  // Object.fromEntries defines own members, so even a key like "__proto__" ends up in the text
  // instead of changing the prototype.
  return Object.fromEntries(keys.map((key) => [key, canonicalizeValue(value[key])]))
}

export const canonicalJsonStringify = (value: unknown): string => JSON.stringify(canonicalizeValue(value))

/** The same for payloads that differ only in layout or in the order of their members. */
export const computeProjectContentHash = (payload: unknown): string =>
  createHash('sha256').update(canonicalJsonStringify(payload)).digest('hex')

/**
 * Asks only for what the counts read: the type, kind or visualType of an item, and of worksheets
 * nothing but their number.
 */
type Counted = Omit<ProjectPayload, 'connections' | 'savedQueries' | 'insights' | 'worksheets'> & {
  connections: readonly Pick<PortableConnection, 'type'>[]
  savedQueries: readonly Pick<SavedQuery, 'kind'>[]
  insights: readonly Pick<InsightRecord, 'visualType'>[]
  worksheets: readonly unknown[]
}

/**
 * Adds up the lists of all connections: { a: [x, y], b: [z] } gives 3, and an absent map gives 0.
 */
const countListed = (map: Record<string, unknown[]> = {}): number =>
  Object.values(map).reduce((sum, list) => sum + list.length, 0)

/**
 * Some counts are parts of others and must not be added up: with two insights, one of them a
 * dashboard, insights is 2 and dashboards is 1.
 */
export const computeProjectSummaryCounts = (payload: Counted): ProjectSummaryCounts => {
  const { connections, savedQueries, insights } = payload
  const libraryGroups = countListed(payload.libraryGroupsByConnection)
  const images = Object.values(payload.bundledBackgrounds ?? {})
  // Spreading false adds nothing, so the counts of groups and images are absent instead of 0.
  return {
    connections: connections.length,
    savedQueries: savedQueries.length,
    wizardQueries: savedQueries.filter(({ kind }) => kind === 'wizard').length,
    insights: insights.length,
    dashboards: insights.filter(({ visualType }) => visualType === 'dashboard').length,
    worksheets: payload.worksheets.length,
    favorites: countListed(payload.favoritesByConnection),
    tableViewPrefs: payload.tableViewPrefs.length,
    localFileConnections: connections.filter(({ type }) => isFileBasedDataSource(type)).length,
    ...(libraryGroups > 0 && { libraryGroups }),
    ...(images.length > 0 && {
      customBackgrounds: images.length,
      customBackgroundsEstimatedBytes: images.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0),
    }),
  }
}

/**
 * One object shared by all who import it, so it must not be changed.
 */
export const EMPTY_SUMMARY_COUNTS = computeProjectSummaryCounts({
  connections: [],
  savedQueries: [],
  insights: [],
  worksheets: [],
  favoritesByConnection: {},
  tableViewPrefs: [],
})

/** Those of insights and of dashboards, in order. Tiles have none of their own. */
export const listBackgrounds = (insights: readonly Pick<InsightRecord, 'background' | 'dashboardConfig'>[]) =>
  insights
    .flatMap(({ background, dashboardConfig }) => [background, dashboardConfig?.background])
    .flatMap((background) => (background && background.kind !== 'none' ? [background] : []))
