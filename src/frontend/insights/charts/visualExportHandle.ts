import type { EChartsType } from 'echarts/core'
import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'

/**
 * What a visual offers to whoever exports or captures it. Each visual has some of these; null says that there is
 * nothing to show.
 */
export interface VisualExportHandle {
  /** A PNG image as a data URL, at twice the visual's size. Without a background, on the theme's own. */
  getDataURL?: (background?: string) => string | null | Promise<string | null>
  getSvgMarkup?: () => string | null
  /** The table that is printed beside the image. */
  getSummaryTable?: () => ExportSummaryTable | null
  getFlatExportDataset?: () => FlatExportDataset
  /** Ends every animation at once, and draws what still waits to be revealed. */
  snapToFinalFrame?: () => void
  getInstance?: () => EChartsType | null
  /** Back to the first pan, zoom and expansion. */
  resetView?: () => void
}
