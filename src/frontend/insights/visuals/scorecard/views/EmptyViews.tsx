/*
 * Draws a scorecard that has no metrics to show: a short message for a tile, or a page with two
 * ways to add metrics and a closing line about binding a table. The actions come from the host,
 * apart from the tile's button, which uses `onRequestExpand`. Without their callbacks the two main
 * buttons stay in place but are disabled, while the closing line changes to a hint.
 */
import { ArrowUpRight, Plus, Sparkles, Target } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ViewProps } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { IconTile } from '@/frontend/ui/IconTile'
import { Tag } from '@/frontend/ui/Tag'

/**
 * While the host is loading the title says so, as metrics may still arrive and the tile shouldn't
 * claim that none are configured. Without `onRequestExpand` there is no button.
 */
export const EmptyTile = ({ view: { host, onRequestExpand } }: ViewProps) => (
  <EmptyState
    icon={Target}
    title={host.isLoading ? 'Loading Scorecard metrics…' : 'No metrics configured yet'}
    actions={
      onRequestExpand && (
        <Button size="small" icon={ArrowUpRight} onClick={onRequestExpand}>
          Open Scorecard
        </Button>
      )
    }
  />
)

interface WayProps {
  badge: ReactNode
  title: string
  text: string
  /** Its button. */
  children: ReactNode
}

/**
 * Spans four rows of the surrounding grid and shares their heights through `subgrid`, one each for
 * badge, title, text and button. That lines up the parts of cards side by side even when one text
 * is longer. A fifth element would get no row of its own, so `children` should be a single
 * element.
 */
const Way = ({ badge, title, text, children }: WayProps) => (
  <section className="row-span-4 grid grid-rows-subgrid gap-1.5 rounded-xl border border-line bg-subtle p-4">
    <div>{badge}</div>
    <h3 className="font-semibold text-lg">{title}</h3>
    <p className="mb-2 text-pretty text-secondary">{text}</p>
    {children}
  </section>
)

/** The ways to a first metric. */
export const EmptyView = ({ view: { host }, hasFields }: ViewProps & { hasFields: boolean }) => {
  // Each may be absent. The closing line tries three cases in order: a button if a table can be
  // bound, else a hint about the shelves if there are fields, else a hint to choose a source. The
  // click handlers are wrapped so that the host's callbacks don't receive the click event as an
  // argument.
  const { onAddMetric, onOpenQueryBuilder, onBindSingleQuery } = host
  return (
    <div className="flex h-full overflow-y-auto p-6 @max-lg:p-4">
      <div className="m-auto grid max-w-170 gap-5">
        <header className="grid justify-items-center gap-1 text-center">
          <IconTile icon={Target} tone="accent" size="large" />
          <h2 className="mt-2 font-semibold text-xl tracking-tight">Build Your Scorecard</h2>
          <p className="max-w-md text-pretty text-secondary">
            Track KPIs against targets with aligned bullet gauges, momentum sparklines, and a weighted
            executive health score.
          </p>
        </header>
        <div className="grid gap-3 @xl:grid-cols-2">
          <Way
            badge={<Tag tone="accent">Recommended</Tag>}
            title="Visual Multi-Metric Composer"
            text="Add KPIs one by one from any table, saved query, or formula worksheet cell — set targets and polarities visually with zero SQL."
          >
            <Button variant="primary" icon={Plus} disabled={!onAddMetric} onClick={() => onAddMetric?.()}>
              Add Your First Metric
            </Button>
          </Way>
          <Way
            badge={<Tag tone="warm">5-Dialect SQL Helper</Tag>}
            title="Guided Scorecard SQL Builder"
            text="Pick a fact table and date window (YTD, QTD, MTD, Last 30d) and Tessarel builds clean dialect-native SQL ready to run or save."
          >
            <Button icon={Sparkles} disabled={!onOpenQueryBuilder} onClick={() => onOpenQueryBuilder?.()}>
              Build Scorecard SQL Query
            </Button>
          </Way>
        </div>
        <p className="text-balance border-line border-t pt-4 text-center text-muted text-sm">
          Already have a table with Metric, Actual & Target columns?{' '}
          {onBindSingleQuery ? (
            <button
              type="button"
              className="rounded-sm font-medium text-accent underline"
              onClick={() => onBindSingleQuery()}
            >
              Bind Single-Query Table
            </button>
          ) : hasFields ? (
            'Drop columns onto the Metric & Actual shelves above.'
          ) : (
            'Choose a data source in the top bar or switch to Single Query mode.'
          )}
        </p>
      </div>
    </div>
  )
}
