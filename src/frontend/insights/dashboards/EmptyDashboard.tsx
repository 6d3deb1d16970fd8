/*
 * Offers the ways to put a first tile on a dashboard. EmptyDashboard gets the saved insights from
 * a hook and hands them to QuickAdd, which is left out when there are none. A click on a card
 * there adds a tile through the insights store directly, while the two buttons at the bottom only
 * call back to the parent, which decides what happens next.
 */
import { ChartColumn, Database, LayoutDashboard, Plus } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { Card } from '@/frontend/ui/Card'
import { cx } from '@/frontend/ui/cx'
import { IconTile } from '@/frontend/ui/IconTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { useSingleSavedInsights } from './useSingleSavedInsights'

/**
 * Limits both the cards drawn and what Add All adds, so one click starts six tiles at most.
 */
const OFFERED = 6

const QuickAdd = ({ insights }: { insights: InsightRecord[] }) => {
  // Undefined while there is no catalog; the tile is then requested without a dialect.
  const dialect = useWorkbenchStore((state) => state.catalog?.dialect)
  const addTileFromSavedInsight = useInsightsStore((state) => state.addTileFromSavedInsight)
  // The caption counts all insights, the button only these: with 9 saved, it reads 9 above and Add
  // All (6) beside it. With a single insight the button is left out, since its card does the same.
  const offered = insights.slice(0, OFFERED)
  // The result is dropped, so Add All starts the adds in list order without waiting for one to
  // finish before the next.
  const add = (insight: InsightRecord) => void addTileFromSavedInsight(insight, dialect)
  return (
    <section className="@container mt-6 w-full">
      <header className="flex h-8 items-start justify-between">
        <Caption as="h3" className="h-6">
          Add Existing Vuzuveru ({insights.length})
        </Caption>
        {insights.length > 1 && (
          <Button variant="soft" size="small" onClick={() => offered.forEach(add)}>
            Add All ({offered.length})
          </Button>
        )}
      </header>
      <div className="grid gap-2 @lg:grid-cols-2">
        {offered.map((insight) => (
          <Card
            key={insight.id}
            size="small"
            icon={getInsightVisualIcon(insight.visualType) ?? ChartColumn}
            title={insight.name}
            detail={<VisualBadge visualType={insight.visualType} />}
            onClick={() => add(insight)}
          />
        ))}
      </div>
    </section>
  )
}

interface EmptyDashboardProps {
  /**
   * Gives the panel a bordered surface of its own, instead of leaving the text on the bare
   * background.
   */
  isOnPicture: boolean
  onAddTile: () => void
  onAddFromData: () => void
}

export const EmptyDashboard = ({ isOnPicture, onAddTile, onAddFromData }: EmptyDashboardProps) => {
  // Read here and not in QuickAdd, because the length decides whether that section is drawn.
  const insights = useSingleSavedInsights()
  return (
    <div className="flex min-h-full">
      <div
        className={cx(
          'm-auto grid w-full max-w-2xl justify-items-center p-6',
          isOnPicture && 'kx-glass-card rounded-2xl border border-hairline bg-surface shadow-card',
        )}
      >
        <IconTile icon={LayoutDashboard} tone="warm" size="large" />
        <h2 className="mt-3 font-semibold text-xl tracking-tight">Build Your Dashboard</h2>
        <p className="mt-1 max-w-xl text-pretty text-center text-secondary">
          Combine your saved charts, KPI cards, pivot grids, and geo maps into a single live board. Click any
          mark on a chart to cross-filter sibling tiles automatically.
        </p>
        {insights.length > 0 && <QuickAdd insights={insights} />}
        <div className="mt-6 flex flex-wrap justify-center gap-2">
          <Button variant="primary" icon={Plus} onClick={onAddTile}>
            Add Tile
          </Button>
          <Button icon={Database} onClick={onAddFromData}>
            Quick Tile from Saved Query or Table
          </Button>
        </div>
      </div>
    </div>
  )
}
