import type { Canceled, Failure } from '@/shared/outcome'
import type { ExportBackground } from './exportBackground'
import type { ExportBrandStamp } from './exportBrandStamp'
import type { ExportKpiCard } from './exportKpiCard'
import type { ExportSummaryTable } from './exportSummaryTable'
import type { ExportThemeColors } from './exportThemeColors'

export type InsightExportFormat = 'png' | 'jpg' | 'svg' | 'pdf' | 'pptx' | 'clipboard'

/** The content is the first of: dashboard tiles, the picture, KPI cards, the summary table. */
export interface InsightExportRequest {
  format: InsightExportFormat
  defaultFilename: string
  title?: string
  subtitle?: string
  themeColors?: Partial<ExportThemeColors>
  /** The visual's picture. */
  dataUrl?: string
  /** All that the format `svg` reads. */
  svgMarkup?: string
  kpiCards?: ExportKpiCard[]
  summaryTable?: ExportSummaryTable
  /** PDF: the summary table on a page of its own, after the picture. */
  includeSummaryTablePage?: boolean
  dashboardTiles?: ExportDashboardTile[]
  background?: ExportBackground
  brandStamp?: ExportBrandStamp
  openAfterExport?: boolean
}

/** Shows its picture, else its first KPI card, else its summary table, else its title alone. */
export interface ExportDashboardTile {
  title: string
  /** Of the dashboard's twelve columns. */
  colSpan: number
  dataUrl?: string
  kpiCards?: ExportKpiCard[]
  summaryTable?: ExportSummaryTable
}

export type InsightExportResult =
  /** The clipboard has no path. */
  { ok: true; filePath?: string; bytesWritten: number } | Canceled | Failure
