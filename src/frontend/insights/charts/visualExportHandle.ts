import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'

/**
 * What a visual offers for exports and captures. Each visual has some of these; null means that there is
 * nothing to show.
 */
export interface VisualExportHandle {
  /**
   * A PNG image as a data URL, at twice the visual's size. Without a background, on the theme's own. Diagrams write
   * the title, unless the page or the slide has it.
   */
  getDataURL?: (background?: string, title?: string) => string | null | Promise<string | null>
  /** Notes on what the picture leaves out, where only the window shows them. */
  getNotes?: () => string[]
  getSvgMarkup?: () => string | null
  /** The table that is printed beside the image. */
  getSummaryTable?: () => ExportSummaryTable | null
  getFlatExportDataset?: () => FlatExportDataset
  /** Resets pan, zoom and expansion. */
  resetView?: () => void
}
