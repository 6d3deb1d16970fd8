import type { BackgroundStyle, BackgroundTint } from '@/shared/appearance/background'
import type { RowValues } from '@/shared/data/cellValue'
import type { Canceled, Failure } from '@/shared/outcome'
import type { ExportColumn } from './resultsExport'

/** The data of a visual as one plain table. */
export interface FlatExportDataset {
  columns: ExportColumn[]
  rows: RowValues[]
}

/** A visual's data as formatted texts. */
export interface ExportSummaryTable {
  title?: string
  headers: string[]
  /** Cells in the order of the headers. */
  rows: string[][]
  /** Of all rows, also of those left out. */
  totalsRow?: string[]
  accentColor?: string
  /** How much of the whole table isn't here. */
  leftOut?: { rows: number; columns: number }
  /** How many columns hold labels and totals. They don't count as columns of the table. */
  ownColumns?: number
}

/** A measure and its value, as formatted by the page. */
export interface ExportKpiCard {
  label: string
  value: string
  /** The change against the comparison. */
  delta?: string
  deltaPositive?: boolean
  subtitle?: string
  accentColor?: string
}

/** Whose export it is: the brand's name, logo and footer note. */
export interface ExportBrandStamp {
  name: string
  logoDataUrl?: string
  footerNote?: string
  /** Leaves out the program's own "Generated with" credit. */
  hideTessarelWatermark: boolean
  primaryHex?: string
  accentHex?: string
}

/** Any CSS colours. */
export interface ExportThemeColors {
  background: string
  surface: string
  primaryAccent: string
  primaryAccentFg: string
  warmAccent: string
  textPrimary: string
  textSecondary: string
  border: string
}

/** A photo behind the exported content: `balanced` and sharp unless it says otherwise. */
export interface ExportBackground extends Partial<Omit<BackgroundStyle, 'tint'>> {
  dataUrl: string
  tint?: BackgroundTint | 'none'
  isDark?: boolean
}

export type InsightExportFormat = 'png' | 'jpg' | 'svg' | 'pdf' | 'pptx' | 'clipboard'

/** The content is the first of: dashboard tiles, the picture, KPI cards, the summary table. */
export interface InsightExportRequest {
  format: InsightExportFormat
  defaultFilename: string
  title?: string
  subtitle?: string
  /** What the reader has to know of the figures, such as a filter or missing rows. Every format writes it. */
  notes: string[]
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

/** Without these, an image is the visual's own picture. With them it is a page, which has a title of its own. */
export const needsPage = ({
  background,
  brandStamp,
  notes,
}: Pick<InsightExportRequest, 'background' | 'brandStamp' | 'notes'>): boolean =>
  Boolean(background || brandStamp || notes.some(Boolean))

/** Shows its picture, else its KPI cards, else its summary table, else its notes alone. */
export interface ExportDashboardTile {
  title: string
  /** Like the notes of the request, but for this tile alone. */
  notes: string[]
  /** Of the dashboard's twelve columns. */
  colSpan: number
  /** The picture has much small text, like a scorecard's. It gets more room, or the table replaces it. */
  isDetailed?: boolean
  /** Its text can be read beside another tile, like that of a narrow scorecard. */
  isList?: boolean
  dataUrl?: string
  kpiCards?: ExportKpiCard[]
  summaryTable?: ExportSummaryTable
}

export type InsightExportResult =
  /** The clipboard has no path. */
  { ok: true; filePath?: string; bytesWritten: number } | Canceled | Failure
