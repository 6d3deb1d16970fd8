/*
 * Shows a summary and the tools of a scorecard with several metrics. The counts are derived from
 * the config on each render, and the buttons either open a dialog or change the config through the
 * insights store.
 */
import { Eraser, Plus, Rows3, Sparkles, Target } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { SCORECARD_TOOLS } from '@/frontend/insights/studio/scorecard/scorecardDialog'
import { Button } from '@/frontend/ui/Button'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { countOf } from '@/shared/counts'
import { makeScorecardSourceJobKey } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'

/** Metrics that filter a table in different ways still share their source. */
const ALL_ROWS = { filters: [], maxRows: 0 }

/** Stands in for the shelves of a scorecard whose metrics have sources of their own. */
export const MetricsRibbon = ({ config }: { config: ScorecardConfig | undefined }) => {
  const updateScorecardConfig = useInsightsStore((state) => state.updateScorecardConfig)
  const clearMetrics = useInsightsStore((state) => state.clearMetrics)
  // A missing config counts as one without metrics, so the ribbon can still offer to add the
  // first.
  const { metrics = [], perspectives = [] } = config ?? {}
  // `ALL_ROWS` is spread last to replace each source's own filters and limit. Two metrics on the
  // table sales, one filtered and one limited to 100 rows, thus get the same key and count as one
  // source.
  const sourceKeys = metrics.map(({ actualSource }) =>
    makeScorecardSourceJobKey({ ...actualSource, ...ALL_ROWS }),
  )
  const sourceCount = new Set(sourceKeys).size
  // Zero sources or pillars give false, which is filtered out before joining, so no stray dot is
  // left. The number of metrics is shown even at zero.
  const counts = [
    countOf(metrics.length, 'Metric'),
    sourceCount > 0 && countOf(sourceCount, 'Source'),
    perspectives.length > 0 && countOf(perspectives.length, 'Pillar'),
  ]
  // Spread first on each button, so that a later prop can override it, as `iconWhen` does on the
  // SQL Helper.
  const quiet = { variant: 'muted', size: 'small', iconWhen: 'medium' } as const
  return (
    <Toolbar aria-label="Scorecard metrics" wraps className="shrink-0 text-sm">
      <Target className="ml-0.5 text-accent" />
      <b className="font-semibold leading-6">Multi-Metric Scorecard</b>
      <span className="text-muted">· {counts.filter(Boolean).join(' · ')}</span>
      <Button variant="soft" size="small" icon={Plus} onClick={SCORECARD_TOOLS.onAddMetric}>
        Add Metric
      </Button>
      <Button
        {...quiet}
        icon={Sparkles}
        iconWhen="tiny"
        title="Generate a period-over-period or multi-metric SQL query"
        onClick={SCORECARD_TOOLS.onOpenQueryBuilder}
      >
        SQL Helper
      </Button>
      <ToolbarSpacer />
      <Button
        {...quiet}
        icon={Rows3}
        title="Switch to Single-Query column binding shelves"
        onClick={() => updateScorecardConfig({ mode: 'single_query' })}
      >
        Single Query
      </Button>
      {metrics.length > 0 && (
        <Button {...quiet} icon={Eraser} title="Clear scorecard metrics" onClick={clearMetrics}>
          Clear
        </Button>
      )}
    </Toolbar>
  )
}
