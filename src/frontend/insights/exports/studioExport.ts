import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import { describeSource } from '@/frontend/insights/studio/source/describeSource'
import { buildPivotExport } from '@/frontend/insights/visuals/pivot/pivotExport'
import type {
  FlatExportDataset,
  InsightExportFormat,
  InsightExportRequest,
} from '@/shared/exports/insightExport'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { type ExportScene, resolveExportLook, toExportThemeColors } from './exportLook'
import { isDiagram, isMap, nameExport, takePicture } from './imageExport'
import { buildChartSummary, buildExportKpiCards, buildPivotSummary } from './visualSummaries'

/** The insight as the studio shows it. */
export interface ShownInsight {
  draft: Pick<InsightRecord, 'name' | 'source' | 'visualType' | 'encoding' | 'filters'>
  dataset: FlatExportDataset | null
  handle: VisualExportHandle | null
}

const PIVOT_EXTENT = { rows: 25, columns: 8, totals: true }

/** Reads all that it needs before it waits: by then the studio may show another insight. */
const captureVisual = async (
  format: InsightExportFormat,
  { draft: { visualType, encoding, filters }, dataset, handle }: ShownInsight,
  scene: ExportScene,
): Promise<Partial<InsightExportRequest> | undefined> => {
  const data = { rows: dataset?.rows ?? [], encoding, filters }
  if (visualType === 'kpi') return { kpiCards: buildExportKpiCards(data, scene.theme) }
  if (visualType === 'pivot_grid') return { summaryTable: buildPivotSummary(data, scene.theme, PIVOT_EXTENT) }
  if (format === 'svg') {
    const svgMarkup = handle?.getSvgMarkup?.()
    return svgMarkup ? { svgMarkup } : undefined
  }
  handle?.snapToFinalFrame?.()
  const summaryTable =
    isDiagram(visualType) || isMap(visualType)
      ? (handle?.getSummaryTable?.() ?? undefined)
      : buildChartSummary(visualType, data)
  const includeSummaryTablePage = visualType === 'scorecard' && format === 'pdf' && summaryTable !== undefined
  const dataUrl = await takePicture(visualType, handle, scene)
  return dataUrl ? { dataUrl, summaryTable, includeSummaryTablePage } : undefined
}

/** Nothing while the visual has nothing to show. */
export const buildVisualExportPayload = async (
  format: InsightExportFormat,
  insight: ShownInsight,
  scene: ExportScene,
): Promise<InsightExportRequest | undefined> => {
  const { draft, dataset } = insight
  const content = await captureVisual(format, insight, scene)
  if (!content) return undefined
  const facts = [
    hasOwnRows(draft.source) && describeSource(draft.source),
    dataset && `${dataset.rows.length.toLocaleString()} rows`,
  ]
  return {
    ...nameExport(draft.name.trim() || 'Insight', format),
    subtitle: facts.filter(Boolean).join(' · '),
    ...(format === 'svg'
      ? { themeColors: toExportThemeColors(scene.theme) }
      : await resolveExportLook(scene)),
    ...content,
  }
}

const findTable = ({ draft: { visualType, encoding, filters }, dataset, handle }: ShownInsight) => {
  const own = handle?.getFlatExportDataset?.()
  if (own?.columns.length && own.rows.length) return own
  if (!dataset || visualType !== 'pivot_grid') return dataset
  const matrix = buildPivotMatrix(dataset.rows, encoding, filters)
  return buildPivotExport(matrix, matrix.rows, encoding.pivotOptions?.showGrandTotal !== false)
}

/** The visual's own table where it has one, else the rows that it is drawn from. */
export const buildDataExport = (insight: ShownInsight) => {
  const table = findTable(insight)
  if (!table) return undefined
  const tableName = (insight.draft.name.trim() || 'insight_data').replace(/\s+/g, '_')
  return { tableName, columns: table.columns, rows: table.rows, totalRowCount: table.rows.length }
}
