/*
 * Turns the insight in the studio into something that can leave it: a request for a picture or
 * page, or a plain table of data. For a request, the scene is first lit for the format, then the
 * look is resolved, then the visual is captured, and the parts are merged into one object. Key
 * figures and pivots travel as cards or a table, while the rest are drawn or handed over as SVG
 * markup. The data path is separate and needs no scene: it picks the best table at hand. Both
 * paths return undefined when there is nothing to give.
 */
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { describeSource } from '@/frontend/insights/studio/source/describeSource'
import { buildPivotExport } from '@/frontend/insights/visuals/pivot/pivotExport'
import {
  type FlatExportDataset,
  type InsightExportFormat,
  type InsightExportRequest,
  needsPage,
} from '@/shared/exports/insightExport'
import { measureInsight } from '@/shared/exports/tileLayout'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import {
  type DrawVisual,
  type ExportScene,
  lightForPaper,
  resolveExportLook,
  toExportThemeColors,
} from './exportLook'
import { isDiagram, isMap, nameExport, pickGround } from './imageExport'
import type { ShownVisual } from './shownVisual'
import { buildChartSummary, buildExportKpiCards, buildPivotSummary } from './visualSummaries'

/** The insight as the studio shows it. */
interface ShownInsight {
  draft: Pick<InsightRecord, 'name' | 'source'>
  visual: ShownVisual
  handle: VisualExportHandle | null
}

/**
 * Rows and columns past these limits are not printed but counted: a pivot of 40 rows and 10
 * columns reports 15 rows and 2 columns as left out.
 */
const PIVOT_EXTENT = { rows: 25, columns: 8, totals: true }

/**
 * The order of the checks matters. Key figures and pivots return before the format is looked at,
 * so they yield cards or a table even for SVG. Undefined tells the caller to give up the whole
 * export.
 */
const captureVisual = async (
  format: InsightExportFormat,
  { visual, handle }: ShownInsight,
  scene: ExportScene,
  draw: DrawVisual,
  title: string | undefined,
): Promise<Partial<InsightExportRequest> | undefined> => {
  const { visualType } = visual
  const { theme } = scene
  if (visualType === 'kpi') return { kpiCards: buildExportKpiCards(visual, theme) }
  if (visualType === 'pivot_grid') return { summaryTable: buildPivotSummary(visual, theme, PIVOT_EXTENT) }
  if (format === 'svg') {
    // The markup is read from the chart on screen, not from `draw`, so without a handle, or with
    // one that has no such method, there is no SVG.
    const svgMarkup = handle?.getSvgMarkup?.()
    return svgMarkup ? { svgMarkup } : undefined
  }
  const ground = pickGround(visualType, scene)
  const paper = { format, theme, ground, ...measureInsight(format), isTile: false, title }
  const { dataUrl, table, notes } = await draw(visual, paper)
  if (!dataUrl) return undefined
  // Diagrams and maps bring their table along from `draw`; for the others it is computed from the
  // rows.
  const summaryTable = isDiagram(visualType) || isMap(visualType) ? table : buildChartSummary(visual)
  const includeSummaryTablePage = visualType === 'scorecard' && format === 'pdf' && summaryTable !== undefined
  // The caller spreads this over its own notes, so the visual's notes have to be repeated here or
  // they would be lost.
  return { dataUrl, summaryTable, includeSummaryTablePage, notes: [...visual.notes, ...notes] }
}

const describeRows = ({ rows, filters }: ShownVisual): string => {
  // With 300 of 1,200 rows left by the filters this reads "300 of 1,200 rows"; filters that drop
  // nothing give "1,200 rows".
  const count = filterRows(rows, filters).length
  const all = `${rows.length.toLocaleString()} rows`
  return count < rows.length ? `${count.toLocaleString()} of ${all}` : all
}

/** Undefined while the visual has nothing to show. */
export const buildVisualExportPayload = async (
  format: InsightExportFormat,
  insight: ShownInsight,
  given: ExportScene,
  draw: DrawVisual,
): Promise<InsightExportRequest | undefined> => {
  const { draft, visual } = insight
  const scene = lightForPaper(format, given)
  const { notes } = visual
  const look =
    format === 'svg' ? { themeColors: toExportThemeColors(scene.theme) } : await resolveExportLook(scene)
  // A page prints the title itself, so the picture then gets none. This is settled before drawing,
  // hence only the visual's own notes count here, not those that `draw` adds.
  const hasPage = format === 'pdf' || format === 'pptx' || needsPage({ ...look, notes })
  const content = await captureVisual(format, insight, scene, draw, hasPage ? undefined : visual.frame.title)
  if (!content) return undefined
  // The metrics of a scorecard may each have a source, and the scorecard none.
  const facts = hasOwnRows(draft.source)
    ? [describeSource(draft.source), !visual.isUnread && describeRows(visual)]
    : []
  // `content` comes last so that its notes win. Cards, pivots and SVG bring none, and keep the
  // notes set here.
  return {
    ...nameExport(draft.name.trim() || 'Insight', format),
    subtitle: facts.filter(Boolean).join(' · '),
    notes,
    ...look,
    ...content,
  }
}

interface ShownData {
  draft: Pick<InsightRecord, 'name' | 'visualType' | 'encoding' | 'filters'>
  dataset: FlatExportDataset | null
  handle: VisualExportHandle | null
}

const findTable = ({ draft: { visualType, encoding, filters }, dataset, handle }: ShownData) => {
  // A table without columns or without rows counts as none, and the dataset is used instead.
  const own = handle?.getFlatExportDataset?.()
  if (own?.columns.length && own.rows.length) return own
  if (!dataset || visualType !== 'pivot_grid') return dataset
  const matrix = buildPivotMatrix(dataset.rows, encoding, filters)
  // The grand total is on unless it is switched off explicitly; missing options leave it on.
  return buildPivotExport(matrix, matrix.rows, encoding.pivotOptions?.showGrandTotal !== false)
}

/** The visual's own table where it has one, else the rows that it is drawn from. */
export const buildDataExport = (insight: ShownData) => {
  const table = findTable(insight)
  if (!table) return undefined
  // " Sales by region " becomes "Sales_by_region", and a blank name "insight_data".
  const tableName = (insight.draft.name.trim() || 'insight_data').replace(/\s+/g, '_')
  return { tableName, columns: table.columns, rows: table.rows, totalRowCount: table.rows.length }
}
