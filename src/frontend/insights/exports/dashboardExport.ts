import type { TileHandles } from '@/frontend/insights/dashboards/motion/useDashboardAnimation'
import type { InsightSession } from '@/frontend/insights/store/insightSession'
import { countOf } from '@/shared/counts'
import type {
  ExportDashboardTile,
  InsightExportFormat,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { getTileEffectiveFilters } from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { type ExportScene, resolveExportLook } from './exportLook'
import { isDiagram, nameExport, takePicture } from './imageExport'
import { buildExportKpiCards, buildPivotSummary } from './visualSummaries'

export type DashboardExportFormat = Exclude<InsightExportFormat, 'svg'>

/** The dashboard as its view shows it. */
export interface ShownDashboard extends Pick<InsightSession, 'tileDatasets' | 'crossFilters'> {
  name: string
  databaseName: string | undefined
  tiles: DashboardTile[]
  handles: TileHandles
}

const PIVOT_EXTENT = { rows: 8, columns: 5, totals: false }

/** Reads all that it needs before it waits: by then another tab may be in front. */
const captureTile = async (
  tile: DashboardTile,
  { tileDatasets, crossFilters, handles }: ShownDashboard,
  scene: ExportScene,
): Promise<ExportDashboardTile> => {
  const { id, title, layout, visualType, encoding } = tile
  const frame = { title, colSpan: layout.colSpan }
  const entry = tileDatasets[id]
  if (entry?.dataset?.rows.length) {
    const filters = getTileEffectiveFilters(tile, entry, crossFilters)
    const data = { rows: entry.dataset.rows, encoding, filters }
    if (visualType === 'kpi') return { ...frame, kpiCards: buildExportKpiCards(data, scene.theme) }
    if (visualType === 'pivot_grid') {
      return { ...frame, summaryTable: buildPivotSummary(data, scene.theme, PIVOT_EXTENT) }
    }
  }
  const handle = handles.get(id)
  const summaryTable = (isDiagram(visualType) && handle?.getSummaryTable?.()) || undefined
  // On the ground of its card, or it would stand there as a box of its own.
  const dataUrl = await takePicture(visualType, handle, scene, scene.theme.workspaceSubtle)
  return { ...frame, summaryTable, dataUrl }
}

export const buildDashboardExportPayload = async (
  format: DashboardExportFormat,
  dashboard: ShownDashboard,
  scene: ExportScene,
): Promise<InsightExportRequest> => {
  const { name, databaseName, tiles } = dashboard
  const ordered = tiles.toSorted((a, b) => a.layout.order - b.layout.order)
  return {
    ...nameExport(name.trim() || 'Dashboard', format),
    subtitle: `${countOf(tiles.length, 'Tile')} · ${databaseName || 'Active Connection'}`,
    dashboardTiles: await Promise.all(ordered.map((tile) => captureTile(tile, dashboard, scene))),
    ...(await resolveExportLook(scene)),
  }
}
