import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'

/**
 * What a visual offers to whoever exports or captures it. Each visual has some of these; null says that there is
 * nothing to show.
 */
export interface VisualExportHandle {
  /** A PNG image as a data URL, at twice the visual's size. Without a background, on the theme's own. */
  getDataURL?: (background?: string) => string | null | Promise<string | null>
  /** What the picture leaves out, where only the window says so. */
  getNotes?: () => string[]
  getSvgMarkup?: () => string | null
  /** The table that is printed beside the image. */
  getSummaryTable?: () => ExportSummaryTable | null
  getFlatExportDataset?: () => FlatExportDataset
  /** Back to the first pan, zoom and expansion. */
  resetView?: () => void
}
