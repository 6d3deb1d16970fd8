/*
 * Tells the export dialog how many items each connection would contribute, and how large the file
 * for the current selection would be. The stores are read once through readSavedWork, and its
 * outlines serve both the counts and the estimate. The estimate adds the serialized document
 * without its items, the sizes recorded in the summaries and the measured workbooks.
 */
import { computeProjectSummaryCounts } from '@/backend/projects/format/projectDocument'
import type { Services } from '@/backend/services'
import type {
  ProjectExportPreview,
  ProjectExportPreviewRequest,
  ProjectSummaryCounts,
} from '@/shared/projects/projectExport'
import { describeProject, readOptions, readSavedWork, serializeProject } from './buildPayload'
import { measureWorkbooks } from './measureWorkbooks'

export const getExportPreview = async (
  services: Services,
  request: ProjectExportPreviewRequest,
): Promise<ProjectExportPreview> => {
  const stored = await services.connectionStore.list()
  const options = readOptions(request)
  const outlineOf = await readSavedWork(services, request)
  // Images are counted even when they are left out, so that the dialog can say what that saves.
  const withImages = { includeCustomBackgrounds: true }

  // Covers the connections that are not selected as well, so their counts are known before they
  // are ticked.
  const perConnection = new Map<string, ProjectSummaryCounts>()
  for (const profile of stored) {
    perConnection.set(profile.id, computeProjectSummaryCounts(await outlineOf([profile], withImages)))
  }

  // Without connectionIds everything is selected, but an empty list selects nothing: includes
  // gives false there, and ?? replaces only undefined or null.
  const outline = await outlineOf(
    stored.filter(({ id }) => request.connectionIds?.includes(id) ?? true),
    withImages,
  )
  const summaryCounts = computeProjectSummaryCounts(outline)
  // The ID has the 36 characters of a UUID and the hash the 64 of a SHA-256 in hex, so both take
  // the same space as in a saved file. The item lists are empty because their bytes are added
  // below.
  const withoutItems = serializeProject(
    describeProject({
      projectId: '00000000-0000-0000-0000-000000000000',
      name: 'Preview',
      options,
      summaryCounts,
      contentHash: '0'.repeat(64),
      payload: {
        ...outline,
        savedQueries: [],
        insights: [],
        worksheets: [],
        bundledBackgrounds: options.includeCustomBackgrounds ? outline.bundledBackgrounds : undefined,
      },
    }),
  )
  // Counts UTF-8 bytes, not characters: an "é" in a name takes two.
  const estimatedBytes = [...outline.savedQueries, ...outline.insights].reduce(
    (sum, { portableBytes }) => sum + portableBytes,
    Buffer.byteLength(withoutItems) + (await measureWorkbooks(services, outline.worksheets, options)),
  )
  return { summaryCounts, perConnectionCounts: Object.fromEntries(perConnection), estimatedBytes }
}
