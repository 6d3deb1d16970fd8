/*
 * Gathers what a project export of chosen connections holds and wraps it in the document that is
 * serialized as JSON. readSavedWork loads the lists from the stores once and returns a function,
 * so a caller can ask for the outline of several sets of connections without reading those lists
 * again. An outline carries queries, insights and worksheets as summaries; the preview adds up
 * their sizes, while saving swaps in the full items. File sizes and background images are still
 * read on each call of the returned function. describeProject adds the header fields around a
 * payload, and serializeProject fixes the text form that the preview measures.
 */
import { statSync } from 'node:fs'
import type { BackgroundStore } from '@/backend/appearance/backgroundStore'
import { parseTableViewPrefs } from '@/backend/projects/format/portableValues'
import {
  listBackgrounds,
  PROJECT_FILE_FORMAT_ID,
  PROJECT_MAX_BUNDLED_BACKGROUNDS,
  PROJECT_MAX_BUNDLED_BACKGROUNDS_TOTAL_BYTES,
  PROJECT_SCHEMA_VERSION,
  type ProjectFileDocument,
  type ProjectPayload,
  unlessEmpty,
} from '@/backend/projects/format/projectDocument'
import type { Services } from '@/backend/services'
import { APP_BRANDING } from '@/shared/app/branding'
import type { BundledBackground } from '@/shared/appearance/background'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { parseExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import type { ProjectExportOptions } from '@/shared/projects/projectExport'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { sanitizeConnectionForExport } from './sanitizeConnection'

/**
 * Takes the element type out of the array a store's summarize() resolves to, so the outline
 * follows the store if its summary changes.
 */
type SummaryIn<Store extends { summarize: () => Promise<unknown[]> }> = Awaited<
  ReturnType<Store['summarize']>
>[number]

/** A payload that only lists what can be large. */
interface PayloadOutline extends Omit<ProjectPayload<WorksheetSummary>, 'savedQueries' | 'insights'> {
  /**
   * The preview reads portableBytes from these summaries and from those of the insights, and
   * saving replaces both lists with the written items.
   */
  savedQueries: SummaryIn<Services['savedQueryStore']>[]
  insights: SummaryIn<Services['insightStore']>[]
}

/**
 * The size is extra information for the file hint, so a missing path, a missing file or a denied
 * access gives undefined instead of failing the export. A directory gives undefined too.
 */
const safeFileSize = (path = ''): number | undefined => {
  try {
    const stats = statSync(path)
    return stats.isFile() ? stats.size : undefined
  } catch {
    return undefined
  }
}

/** As many images as the limits allow, in the order of first use. Insights keep their reference anyway. */
const bundleCustomBackgroundsForInsights = async (
  store: BackgroundStore,
  insights: PayloadOutline['insights'],
) => {
  // Backgrounds that are not custom have no asset to bundle. An asset used by several insights
  // appears here several times, and the Set below keeps its first position.
  const ids = listBackgrounds(insights).flatMap((image) =>
    image.kind === 'custom' ? [image.customAssetId] : [],
  )
  const bundled = new Map<string, BundledBackground>()
  let room = PROJECT_MAX_BUNDLED_BACKGROUNDS_TOTAL_BYTES
  for (const id of new Set(ids)) {
    // The count limit ends the loop, since no later image could be added either.
    if (bundled.size === PROJECT_MAX_BUNDLED_BACKGROUNDS) break
    const image = await store.encodeForPortableBundle(id)
    // An image that is too large is skipped rather than ending the loop, because a smaller one may
    // still fit. With room for 5 bytes and images of 3, 4 and 2, the first leaves 2, the second is
    // skipped and the third fills the rest.
    if (!image || image.sizeBytes > room) continue
    bundled.set(id, image)
    room -= image.sizeBytes
  }
  return unlessEmpty(Object.fromEntries(bundled))
}

/** Reads the stores once, and returns what a project of any of the connections would hold. */
export const readSavedWork = async (services: Services, request: ProjectExportOptions) => {
  const savedQueries = await services.savedQueryStore.summarize()
  const allInsights = await services.insightStore.summarize()
  const worksheets = await services.worksheetStore.list()
  const connections = await services.connectionStore.list()
  // The library is exported for the full list of connections here and narrowed for each outline by
  // ownEntries.
  const library = services.libraryStore.exportForConnections(connections.map(({ id }) => id))
  const favorites = parseExplorerFavoritesMap(request.favoritesByConnection)
  const tableViewPrefs = parseTableViewPrefs(request.tableViewPrefs ?? [])

  return async (
    profiles: ConnectionProfile[],
    { projectDir, includeCustomBackgrounds }: { projectDir?: string; includeCustomBackgrounds: boolean },
  ): Promise<PayloadOutline> => {
    // The profiles must be distinct: own walks these IDs, so a connection given twice would bring
    // its items twice.
    const ids = profiles.map(({ id }) => id)
    // Groups the items by connection in the order of the profiles, and keeps the order of the
    // items within a connection. For IDs f, c and items c1, f1, c2 the result is f1, c1, c2.
    const own = <Item extends { connectionId: string }>(items: Item[]) =>
      ids.flatMap((id) => items.filter(({ connectionId }) => connectionId === id))
    const ownEntries = <Entry>(byConnection: Record<string, Entry>) =>
      Object.fromEntries(Object.entries(byConnection).filter(([id]) => ids.includes(id)))
    // Kept in a variable because the images to bundle are sought in exactly the insights that go
    // into this outline.
    const insights = own(allInsights)
    return {
      connections: profiles.map((profile) =>
        sanitizeConnectionForExport(profile, { projectDir, fileSizeBytes: safeFileSize(profile.filePath) }),
      ),
      savedQueries: own(savedQueries),
      insights,
      worksheets: own(worksheets),
      favoritesByConnection: ownEntries(favorites),
      tableViewPrefs: own(tableViewPrefs),
      libraryGroupsByConnection: unlessEmpty(ownEntries(library.libraryGroupsByConnection)),
      libraryAssignmentsByConnection: unlessEmpty(ownEntries(library.libraryAssignmentsByConnection)),
      bundledBackgrounds: includeCustomBackgrounds
        ? await bundleCustomBackgroundsForInsights(services.backgroundStore, insights)
        : undefined,
    }
  }
}

/**
 * A missing flag counts as true, so just an explicit false leaves out worksheet rows or images.
 */
export const readOptions = (request: ProjectExportOptions) => ({
  includeWorksheetSnapshots: request.includeWorksheetSnapshots !== false,
  bundleLocalFiles: false,
  includeCustomBackgrounds: request.includeCustomBackgrounds !== false,
})

type ProjectContent = Pick<
  ProjectFileDocument,
  'projectId' | 'name' | 'description' | 'options' | 'summaryCounts' | 'payload'
> & { contentHash: string }

/**
 * The caller supplies the hash and the counts; nothing is computed from the payload here, so they
 * have to match it already.
 */
export const describeProject = (content: ProjectContent): ProjectFileDocument => ({
  format: PROJECT_FILE_FORMAT_ID,
  schemaVersion: PROJECT_SCHEMA_VERSION,
  projectId: content.projectId,
  name: content.name,
  description: content.description,
  exportedAt: new Date().toISOString(),
  appVersion: APP_BRANDING.version,
  sourcePlatform: process.platform,
  credentialsIncluded: false,
  options: content.options,
  summaryCounts: content.summaryCounts,
  integrity: { algorithm: 'sha256', contentHash: content.contentHash },
  payload: content.payload,
})

/**
 * The indentation counts towards the file size. Properties that are undefined vanish from the
 * text, which is how optional parts such as the description are left out.
 */
export const serializeProject = (project: ProjectFileDocument): string => JSON.stringify(project, null, 2)
