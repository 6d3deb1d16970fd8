import { computeProjectSummaryCounts } from '@/backend/projects/format/projectDocument'
import type { Services } from '@/backend/services'
import type {
  ProjectExportPreview,
  ProjectExportPreviewRequest,
  ProjectSummaryCounts,
} from '@/shared/projects/projectExport'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { loadPortableWorkbook, readOptions, readSavedWork, serializeProject } from './buildPayload'

/** A large workbook takes seconds to read, and the dialog asks again at every tick. */
const workbookSizes = new Map<string, number>()

/** What the workbook adds to the file, where it stands three levels deep. */
const measureWorkbook = (
  services: Services,
  { id, updatedAt }: WorksheetSummary,
  withSnapshots: boolean,
): number => {
  const key = `${id} ${updatedAt} ${withSnapshots}`
  const known = workbookSizes.get(key)
  if (known !== undefined) return known
  const measure = (worksheets: unknown[]) =>
    Buffer.byteLength(JSON.stringify({ payload: { worksheets } }, null, 2))
  const workbook = loadPortableWorkbook(services, id, withSnapshots)
  const size = workbook ? measure([workbook]) - measure([]) : 0
  workbookSizes.set(key, size)
  return size
}

export const getExportPreview = async (
  services: Services,
  request: ProjectExportPreviewRequest,
): Promise<ProjectExportPreview> => {
  const stored = await services.connectionStore.list()
  const options = readOptions(request)
  const outlineOf = readSavedWork(services, request)
  // Images are counted even when they are left out, so that the dialog can say what that saves.
  const withImages = { includeCustomBackgrounds: true }

  const perConnection = new Map<string, ProjectSummaryCounts>()
  for (const profile of stored) {
    perConnection.set(profile.id, computeProjectSummaryCounts(await outlineOf([profile], withImages)))
  }

  const outline = await outlineOf(
    stored.filter(({ id }) => request.connectionIds?.includes(id) ?? true),
    withImages,
  )
  const summaryCounts = computeProjectSummaryCounts(outline)
  const withoutWorkbooks = serializeProject({
    projectId: '00000000-0000-0000-0000-000000000000',
    name: 'Preview',
    options,
    summaryCounts,
    contentHash: '0'.repeat(64),
    payload: {
      ...outline,
      worksheets: [],
      bundledBackgrounds: options.includeCustomBackgrounds ? outline.bundledBackgrounds : undefined,
    },
  })
  const estimatedBytes = outline.worksheets.reduce(
    (sum, workbook) => sum + measureWorkbook(services, workbook, options.includeWorksheetSnapshots),
    Buffer.byteLength(withoutWorkbooks),
  )
  return { summaryCounts, perConnectionCounts: Object.fromEntries(perConnection), estimatedBytes }
}
