/*
 * Carries out the two things a user can do with a metric: drill into its figure, or open the
 * source behind it. Drilling follows the metric's link if there is one; otherwise it gathers the
 * data of the metric's source, has `buildDrillView` make a draft and opens that in a tab. Viewing
 * the source picks an action by the kind of source. Both read the stores at the moment of the
 * call, so they work outside React.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { openDrillLink } from '@/frontend/insights/openDrillLink'
import { loadRecognition } from '@/frontend/insights/store/loadRecognition'
import { openInsightSql } from '@/frontend/insights/studio/source/openInsightSql'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { federationIdOf } from '@/shared/federation/federationConnectionId'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { followCrossFilters } from '@/shared/insights/engine/rows/followCrossFilters'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { findSummaryRows, makeScorecardSourceJobKey } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { buildSelectTopSql } from '@/shared/sql/objectSql'
import { buildDrillView, type DrillData, findDefinition } from './buildDrillView'

/**
 * The limit for the query written for a table; a saved query's SQL is opened as it stands.
 */
const SOURCE_SQL_ROWS = 500

/** A scorecard with the data of its main source. */
interface ShownScorecard extends DrillData {
  insight: InsightRecord
  /** On a dashboard, the selections that it follows. */
  crossFilters?: CrossFilter[]
}

/**
 * The default for a metric clicked in the studio. Data that hasn't loaded counts as no rows, but
 * without a draft there is nothing to drill into.
 */
const findScorecardInStudio = (): ShownScorecard | undefined => {
  const { draft, dataset, classifiedFields } = useInsightsStore.getState()
  return draft ? { insight: draft, rows: dataset?.rows ?? [], fields: classifiedFields } : undefined
}

/** The rows and columns of a metric's own source; undefined when it couldn't be read. */
const readSource = async (
  metric: ScorecardMetric | undefined,
  { rows, fields, crossFilters }: ShownScorecard,
): Promise<DrillData | undefined> => {
  const { scorecardSources } = useInsightsStore.getState()
  // Metrics that are rows of the data have no definition and share the main dataset, like those
  // that name it as their source.
  if (!metric || metric.actualSource.kind === 'primary_dataset') return { rows, fields }
  const result = scorecardSources[makeScorecardSourceJobKey(metric.actualSource)]
  // Covers both a source without a result and a result that holds no dataset.
  if (!result || !('dataset' in result)) return undefined
  const { dataset } = result
  const { classifyFields } = await loadRecognition()
  // Summary rows take the place of the dataset's rows when there are some, but the fields are
  // classified from the dataset either way. The selections are worked out against this source's
  // columns, not those of the scorecard.
  return {
    rows: findSummaryRows(metric, scorecardSources, crossFilters) ?? dataset.rows,
    fields: classifyFields(dataset.columns, dataset.rows),
    selected: followCrossFilters(dataset.columns, crossFilters).filters,
  }
}

/** Opens what the metric links to, else a view that explains its figure. */
export const handleDrillScorecardMetric = async (
  metric: ScorecardMetricResult,
  scorecard = findScorecardInStudio(),
): Promise<void> => {
  // A link that was opened ends the action, so no view is built on top of it.
  if (!scorecard || openDrillLink(metric.drillTarget)) return
  const { insight } = scorecard
  const data = await readSource(findDefinition(insight, metric), scorecard)
  // Unread data doesn't stop the drill: the view's source and measure come from the definition, so
  // a table whose rows are missing still gets a tree, only with no fields to offer.
  const view = buildDrillView(insight, metric, data ?? { rows: [], fields: [] })
  if (view) await useWorkbenchStore.getState().openSavedInsightInTab(view)
  else showToast(`No drilldown source configured for "${metric.name}".`)
}

/** Opens the SQL behind a metric, or the worksheet if the metric reads a cell. */
export const handleViewScorecardSourceSql = (metric: ScorecardMetricResult): void => {
  // Works on the store's draft, unlike the drill, which can be handed a tile's scorecard.
  const { draft } = useInsightsStore.getState()
  if (!draft) return
  const { catalog, createSqlTab } = useWorkbenchStore.getState()
  const origin = { connectionId: federationIdOf(draft.connectionId) }
  // Undefined for metrics that are rows of the data. They end in the last branch together with the
  // main dataset, where the insight's own SQL is opened.
  const source = findDefinition(draft, metric)?.actualSource
  if (source?.kind === 'saved_query') {
    // An empty snapshot name falls back on the metric's name.
    createSqlTab(source.nameSnapshot || metric.name, source.sqlSnapshot, origin)
  } else if (source?.kind === 'table') {
    const table = { schema: source.schema, name: source.tableName }
    const dialect = getInsightDialect(draft.connectionId, catalog?.dialect)
    createSqlTab(metric.name, buildSelectTopSql(table, dialect, SOURCE_SQL_ROWS), origin)
  } else if (source?.kind === 'worksheet_cell') {
    const { worksheetId, worksheetNameSnapshot } = source
    openDrillLink({ kind: 'worksheet', worksheetId, worksheetNameSnapshot })
  } else openInsightSql()
}
