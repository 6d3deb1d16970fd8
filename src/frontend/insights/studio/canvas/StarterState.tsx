/*
 * Draws what fills the canvas before there is a chart: a heading, a choice of visual kinds, and
 * clickable cards for saved queries, active SQL results and tables. Without a connection it shows
 * only a hint to connect. The visual type comes in as a prop and a kind button writes the new one
 * to the insights store, while a card passes its source to openSource. Long lists are cut to a few
 * cards, and onBrowse is the caller's way to show the rest.
 */
import { ChartColumn, Plus, Sparkles, Target } from 'lucide-react'
import { useSingleSavedInsights } from '@/frontend/insights/dashboards/useSingleSavedInsights'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { NEW_VISUALS } from '@/frontend/insights/newVisuals'
import { DashboardIcon, startDashboardBeside } from '@/frontend/insights/studio/NewMenu'
import { SCORECARD_TOOLS } from '@/frontend/insights/studio/scorecard/scorecardDialog'
import { openSource } from '@/frontend/insights/studio/source/openSource'
import { type SourceOffer, useSourceOffers } from '@/frontend/insights/studio/source/useSourceOffers'
import { Button } from '@/frontend/ui/Button'
import { Card } from '@/frontend/ui/Card'
import { Count } from '@/frontend/ui/Count'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { IconTile } from '@/frontend/ui/IconTile'
import { Truncate } from '@/frontend/ui/Truncate'
import { APP_BRANDING } from '@/shared/app/branding'
import type { VisualType } from '@/shared/insights/visualType'

/**
 * Shared by the cut in Offers and the test for the Browse button, so the button appears exactly
 * when saved queries or tables were cut: with 6 queries and 7 tables, one table is hidden and the
 * button shows.
 */
const MAX_CARDS = 6

/**
 * An empty list draws nothing, not even its heading. The title in the map callback is the offer's
 * own and hides the section title; it also stands in for shortTitle where an offer has none. Cards
 * past the limit are dropped here, so a caller that shows a count must take it from the full list.
 */
const Offers = ({ title, offers }: { title: string; offers: SourceOffer[] }) =>
  offers.length > 0 && (
    <section className="flex flex-col gap-2">
      <h3 className="font-semibold text-secondary text-sm">
        <Truncate>{title}</Truncate>
      </h3>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(max(160px,30%),1fr))] gap-2">
        {offers.slice(0, MAX_CARDS).map(({ key, icon, title, shortTitle = title, detail, source }) => (
          <Card
            key={key}
            size="small"
            icon={icon}
            title={shortTitle}
            detail={detail}
            onClick={() => openSource(source)}
          />
        ))}
      </div>
    </section>
  )

const ScorecardWays = () => {
  const updateScorecardConfig = useInsightsStore((state) => state.updateScorecardConfig)
  // The mode is switched to multi_metric before the add-metric tool is called, so whatever that
  // tool reads from the store already has the new mode.
  const addMetric = () => {
    updateScorecardConfig({ mode: 'multi_metric' })
    SCORECARD_TOOLS.onAddMetric()
  }
  return (
    <div className="mt-2 flex flex-wrap justify-center gap-1.5">
      <Button variant="primary" icon={Plus} onClick={addMetric}>
        Add Multi-Metric KPI
      </Button>
      <Button icon={Sparkles} onClick={SCORECARD_TOOLS.onOpenQueryBuilder}>
        Build Scorecard SQL Query
      </Button>
    </div>
  )
}

const Kinds = ({ active }: { active: VisualType }) => {
  const setVisualType = useInsightsStore((state) => state.setVisualType)
  const savedCount = useSingleSavedInsights().length
  // An active type that is not among NEW_VISUALS falls back to the first kind, so one button is
  // still marked as pressed. The buttons compare by identity, which works because chosen is taken
  // from the same array they are mapped from. The scorecard buttons below test active itself, not
  // this fallback.
  const chosen = NEW_VISUALS.find(({ visualType }) => visualType === active) ?? NEW_VISUALS[0]
  return (
    <>
      <div className="mt-3 flex flex-wrap justify-center gap-1.5">
        {NEW_VISUALS.map((kind) => (
          <Button
            key={kind.visualType}
            icon={kind.icon}
            variant={kind === chosen ? 'active' : 'standard'}
            aria-pressed={kind === chosen}
            onClick={() => setVisualType(kind.visualType)}
          >
            {kind.label}
          </Button>
        ))}

        <Button icon={DashboardIcon} onClick={startDashboardBeside}>
          Dashboard {savedCount > 0 && <Count value={savedCount} />}
        </Button>
      </div>
      {chosen?.hint && <p className="mt-1 max-w-lg text-pretty text-muted text-sm">{chosen.hint}</p>}
      {active === 'scorecard' && <ScorecardWays />}
    </>
  )
}

interface StarterStateProps {
  visualType: VisualType
  onBrowse: () => void
}

/** Offers data to chart while there is no chart. */
export const StarterState = ({ visualType, onBrowse }: StarterStateProps) => {
  const { results, queries, tables } = useSourceOffers()
  // Both hooks run before the early return for a missing connection, because React needs the same
  // hooks in the same order on every render.
  const { connectionId, catalog } = useInsightScope()
  if (!connectionId) {
    return (
      <EmptyState icon={ChartColumn} title="No active database connection">
        Connect to a database or open a Sample Workspace to build charts, pivot grids, and dashboards.
      </EmptyState>
    )
  }
  // The saved queries title counts the full list even though at most six cards follow. Results are
  // cut to four beforehand and play no part in the Browse test. An empty database name, like a
  // missing catalog, gives the general wording.
  return (
    <div className="h-full overflow-y-auto">
      <div className="mx-auto flex min-h-full max-w-[52rem] flex-col justify-center gap-5 p-6">
        <header className="grid justify-items-center gap-1 text-center">
          <IconTile icon={visualType === 'scorecard' ? Target : ChartColumn} tone="accent" size="large" />
          <h2 className="mt-2 font-semibold text-xl tracking-tight">{APP_BRANDING.productName} Vuzuveru</h2>
          <p className="max-w-lg text-pretty text-secondary">
            Pick any saved query, table, or view—or drag one from the left sidebar—to build interactive
            charts, pivot grids, executive scorecards, offline geographic maps, or multi-tile dashboards.
          </p>
          <Kinds active={visualType} />
        </header>
        <Offers title={`Saved Queries (${queries.length})`} offers={queries} />
        <Offers title="Active SQL Results" offers={results.slice(0, 4)} />
        <Offers title={`Tables & Views from ${catalog?.databaseName || 'Active Database'}`} offers={tables} />
        {Math.max(queries.length, tables.length) > MAX_CARDS && (
          <Button variant="soft" className="self-center" onClick={onBrowse}>
            Browse all saved queries, tables & views…
          </Button>
        )}
      </div>
    </div>
  )
}
