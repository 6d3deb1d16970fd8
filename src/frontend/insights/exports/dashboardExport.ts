import { countOf } from '@/shared/counts'
import type {
  ExportDashboardTile,
  InsightExportFormat,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { measurePictures } from '@/shared/exports/tileLayout'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { type DrawVisual, type ExportScene, lightForPaper, resolveExportLook } from './exportLook'
import { isDiagram, nameExport, pickGround } from './imageExport'
import type { ShownVisual } from './shownVisual'
import { describeDashboard } from './viewNotes'
import { buildExportKpiCards, buildPivotSummary } from './visualSummaries'

export type DashboardExportFormat = Exclude<InsightExportFormat, 'svg'>

/** The dashboard as its view shows it. */
interface ShownDashboard {
  name: string
  databaseName: string | undefined
  visuals: ShownVisual[]
  crossFilters: CrossFilter[]
}

const PIVOT_EXTENT = { rows: 8, columns: 5, totals: false }

const describeFrame = ({ frame, visualType, notes }: ShownVisual) => ({
  title: frame.title,
  notes,
  colSpan: frame.colSpan,
  isDetailed: isDiagram(visualType),
})

export const buildDashboardExportPayload = async (
  format: DashboardExportFormat,
  { name, databaseName, visuals, crossFilters }: ShownDashboard,
  given: ExportScene,
  draw: DrawVisual,
): Promise<InsightExportRequest> => {
  const scene = lightForPaper(format, given)
  const { theme } = scene
  const tiles = visuals
    .toSorted((a, b) => a.order - b.order)
    .map((visual) => ({ ...describeFrame(visual), visual }))
  const sizes = measurePictures(tiles, format)

  const capture = async (tile: (typeof tiles)[number]): Promise<ExportDashboardTile> => {
    const { visual, ...frame } = tile
    const { visualType, isUnread, rows } = visual
    if (isUnread) return frame
    if (visualType === 'kpi' && rows.length > 0)
      return { ...frame, kpiCards: buildExportKpiCards(visual, theme) }
    if (visualType === 'pivot_grid' && rows.length > 0)
      return { ...frame, summaryTable: buildPivotSummary(visual, theme, PIVOT_EXTENT) }
    // Drawn in the colour of its card: on another background it would look like a box on the card.
    const ground = pickGround(visualType, scene, theme.workspaceSubtle)
    const size = sizes.get(tile) ?? { width: 0, height: 0 }
    const { dataUrl, table, notes } = await draw(visual, { theme, ground, ...size, isTile: true })
    return {
      ...frame,
      notes: [...frame.notes, ...notes],
      summaryTable: isDiagram(visualType) ? table : undefined,
      dataUrl,
    }
  }
  return {
    ...nameExport(name.trim() || 'Dashboard', format),
    subtitle: `${countOf(visuals.length, 'Tile')} · ${databaseName || 'Active Connection'}`,
    notes: describeDashboard(crossFilters),
    dashboardTiles: await Promise.all(tiles.map(capture)),
    ...(await resolveExportLook(scene)),
  }
}
