import type {
  ExportDashboardTile,
  ExportKpiCard,
  ExportSummaryTable,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { sanitizeRasterDataUrl } from '@/shared/exports/safeValues'
import { DASHBOARD_GRID_COLS } from '@/shared/insights/dashboard/tileSize'

export type VisualContent =
  /** The table goes on a slide of its own, and on a page of its own where that is asked for. */
  | { kind: 'picture'; dataUrl: string; table: ExportSummaryTable | undefined; hasTablePage: boolean }
  | { kind: 'cards'; cards: [ExportKpiCard, ...ExportKpiCard[]] }
  | { kind: 'table'; table: ExportSummaryTable }

export interface ReportTile extends Pick<ExportDashboardTile, 'title' | 'colSpan' | 'isDetailed' | 'isList'> {
  isFigure: boolean
  notes: string
  content: VisualContent | undefined
}

export type ReportContent = VisualContent | { kind: 'tiles'; tiles: ReportTile[] }

const PNG_DATA_URL_PREFIX_RE = /^data:image\/png;base64,/i
const DEFAULT_SPAN = 6

export const decodeDataUrl = (dataUrl: string): Buffer =>
  Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64')

/** Throws if the picture is no real PNG: an export without its picture must not look successful. */
const readPicture = (dataUrl = ''): string | undefined => {
  if (!PNG_DATA_URL_PREFIX_RE.test(dataUrl)) return undefined
  if (!dataUrl.replace(PNG_DATA_URL_PREFIX_RE, '').trim()) throw new Error('PNG image payload is empty.')
  const checked = sanitizeRasterDataUrl(dataUrl)
  if (!checked || decodeDataUrl(checked).length === 0) {
    throw new Error('Failed to decode base64 PNG image data.')
  }
  return checked
}

export const joinNotes = (notes: (string | undefined)[]): string => notes.filter(Boolean).join(' · ')

const resolveVisual = ({
  dataUrl,
  kpiCards: [card, ...moreCards] = [],
  summaryTable,
  includeSummaryTablePage: hasTablePage = false,
}: Partial<InsightExportRequest>): VisualContent | undefined => {
  const picture = readPicture(dataUrl)
  const table = summaryTable?.headers.length ? summaryTable : undefined
  if (picture) return { kind: 'picture', dataUrl: picture, table, hasTablePage }
  if (card) return { kind: 'cards', cards: [card, ...moreCards] }
  return table && { kind: 'table', table }
}

/** The span may come from a project file, and goes into markup and geometry. */
const resolveTile = (tile: ExportDashboardTile): ReportTile => {
  const { title, colSpan, isDetailed, isList, notes } = tile
  const content = resolveVisual(tile)
  return {
    title,
    isDetailed,
    isList,
    isFigure: content?.kind === 'cards',
    notes: joinNotes(notes),
    colSpan:
      Number.isInteger(colSpan) && colSpan >= 1 && colSpan <= DASHBOARD_GRID_COLS ? colSpan : DEFAULT_SPAN,
    content,
  }
}

/** The first of: tiles, the picture, cards, the table. */
export const resolveContent = (request: InsightExportRequest): ReportContent | undefined =>
  request.dashboardTiles?.length
    ? { kind: 'tiles', tiles: request.dashboardTiles.map(resolveTile) }
    : resolveVisual(request)
