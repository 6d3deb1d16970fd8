/*
 * Turns the visuals of a dashboard into one export request. Key figures and pivots with rows
 * become cards and tables, a tile that failed to load keeps just its frame, and the rest goes to
 * the draw function that the caller passes in. In picture formats a chart first waits for the
 * detailed tiles of its row, to match their height, so captures are shared through a map of
 * promises.
 */
import { countOf } from '@/shared/counts'
import type {
  ExportDashboardTile,
  InsightExportFormat,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { DETAILED_PICTURE_PX, measurePictures, packRows } from '@/shared/exports/tileLayout'
import { getOrMake } from '@/shared/getOrMake'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { DASHBOARD_GRID_COLS } from '@/shared/insights/dashboard/tileSize'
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

/**
 * With ten products, the table shows five columns and reports the other five as left out.
 */
const PIVOT_EXTENT = { rows: 8, columns: 5, totals: false }

const describeFrame = ({ frame, visualType, notes }: ShownVisual) => ({
  title: frame.title,
  notes,
  colSpan: frame.colSpan,
  isDetailed: isDiagram(visualType),
  isList: visualType === 'scorecard' && frame.colSpan <= DASHBOARD_GRID_COLS / 2,
})

const PNG = 'data:image/png;base64,'

/** How high a picture is that takes this width. */
const heightAt = (width: number, dataUrl = ''): number => {
  // Without a PNG the height is 0, so the caller's Math.max falls back on the measured height.
  if (!dataUrl.startsWith(PNG)) return 0
  // 32 base64 characters are 24 bytes: a PNG's signature, the length and type of its first chunk,
  // then width and height as big-endian numbers at bytes 16 and 20. A picture of 900 by 450 that
  // takes a width of 600 is 300 high.
  const head = Uint8Array.from(atob(dataUrl.slice(PNG.length, PNG.length + 32)), (byte) => byte.charCodeAt(0))
  const size = new DataView(head.buffer, 16)
  return (width * size.getUint32(4)) / size.getUint32(0)
}

export const buildDashboardExportPayload = async (
  format: DashboardExportFormat,
  { name, databaseName, visuals, crossFilters }: ShownDashboard,
  given: ExportScene,
  draw: DrawVisual,
): Promise<InsightExportRequest> => {
  // Tiles and page colours must both come from this scene, not from the given one, or dark
  // drawings would land on a light PDF page.
  const scene = lightForPaper(format, given)
  const { theme } = scene
  const tiles = visuals.map((visual) => ({
    ...describeFrame(visual),
    isFigure: visual.visualType === 'kpi',
    visual,
  }))
  type Tile = (typeof tiles)[number]
  const sizes = measurePictures(tiles, format)
  // Without rows no tile has neighbours, so on slides and pages each keeps its measured size.
  const rows = format === 'pptx' || format === 'pdf' ? [] : packRows(tiles)
  // Holds promises, not results: a tile that a neighbour is already waiting for isn't drawn a
  // second time.
  const captured = new Map<Tile, Promise<ExportDashboardTile>>()

  /** In a picture, a chart beside a tree, a calendar or a scorecard is as high as that. */
  const measure = async (tile: Tile) => {
    const { width = 0, height = 0 } = sizes.get(tile) ?? {}
    const beside = rows.find((row) => row.includes(tile))?.filter(({ isDetailed }) => isDetailed) ?? []
    // Detailed tiles return before they wait for a neighbour. If they waited too, two in one row
    // would wait for each other forever.
    if (tile.isDetailed || beside.length === 0) return { width, height }
    const heights = beside.map(async (other) =>
      heightAt(sizes.get(other)?.width ?? 0, (await captureOnce(other)).dataUrl),
    )
    const highest = Math.max(height, ...(await Promise.all(heights)))
    return { width, height: Math.min(highest, DETAILED_PICTURE_PX) }
  }

  const captureOnce = (tile: Tile): Promise<ExportDashboardTile> =>
    getOrMake(captured, tile, () => capture(tile))

  const capture = async (tile: Tile): Promise<ExportDashboardTile> => {
    const { visual, isFigure, ...frame } = tile
    const { visualType, isUnread, rows } = visual
    // The notes in the frame already say that the tile could not be loaded.
    if (isUnread) return frame
    if (visualType === 'kpi' && rows.length > 0)
      return { ...frame, kpiCards: buildExportKpiCards(visual, theme) }
    if (visualType === 'pivot_grid' && rows.length > 0) {
      const table = buildPivotSummary(visual, theme, PIVOT_EXTENT)
      return { ...frame, summaryTable: table.rows.length > 0 ? table : undefined }
    }
    // Drawn in the colour of its card: on another background it would look like a box on the card.
    const ground = pickGround(visualType, scene, theme.workspaceSubtle)
    const paper = { format, theme, ground, ...(await measure(tile)), isTile: true }
    const { dataUrl, table, notes } = await draw(visual, paper)
    return {
      ...frame,
      notes: [...new Set([...frame.notes, ...notes])],
      summaryTable: isDiagram(visualType) ? table : undefined,
      dataUrl,
    }
  }
  return {
    ...nameExport(name.trim() || 'Dashboard', format),
    subtitle: `${countOf(visuals.length, 'Tile')} · ${databaseName || 'Active Connection'}`,
    notes: describeDashboard(crossFilters),
    dashboardTiles: await Promise.all(tiles.map(captureOnce)),
    ...(await resolveExportLook(scene)),
  }
}
