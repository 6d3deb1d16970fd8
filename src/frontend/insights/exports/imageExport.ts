import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { toSafeFileBase } from '@/shared/exports/exportFileName'
import type { InsightExportFormat, InsightExportRequest } from '@/shared/exports/insightExport'
import type { VisualType } from '@/shared/insights/visualType'
import type { ExportScene } from './exportLook'
import type { ShownVisual } from './shownVisual'

/** These visuals draw their own picture for exports, and offer their data as tables. */
export const isDiagram = (visualType: VisualType): boolean =>
  visualType === 'decomp' || visualType === 'calendar' || visualType === 'scorecard'

export const isMap = (visualType: VisualType): boolean => visualType.startsWith('geo_')

/** A chart lets the photo behind it show through. Diagrams and maps keep their background. */
export const pickGround = (
  visualType: VisualType,
  { theme, background }: ExportScene,
  ground = theme.workspaceBg,
): string => (background.active && !isDiagram(visualType) && !isMap(visualType) ? 'transparent' : ground)

export const nameExport = (title: string, format: InsightExportFormat) => ({
  format,
  defaultFilename: `${toSafeFileBase(title)}.${format === 'clipboard' ? 'png' : format}`,
  title,
  openAfterExport: false,
})

interface ExportMessages {
  done: string
  /** Shown for a failure without a message. */
  failed: string
}

/** What the success message adds about visuals that couldn't be loaded. */
export const describeMissing = (visuals: ShownVisual[]): string | undefined => {
  const titles = visuals.filter(({ isUnread }) => isUnread).map(({ frame }) => frame.title)
  return titles.length > 0 ? `without ${titles.join(', ')}: could not be loaded` : undefined
}

/** Builds and sends the request, and tells the user the result. Never rejects. */
export const runImageExport = async (
  build: () => Promise<{ request: InsightExportRequest | undefined; missing?: string }>,
  { done, failed }: ExportMessages,
): Promise<void> => {
  try {
    const { request, missing } = await build()
    if (!request) return showToast('Add data fields to render a visual before exporting.')
    const reply = await workbench.insights.exportImage(request)
    if (reply.ok) showToast(missing ? `${done} ${missing}` : done, missing ? 'info' : 'success')
    else if ('error' in reply) showToast(reply.error || failed, 'error')
  } catch (error) {
    reportFailure(error, failed)
  }
}
