/*
 * Draws the overview page's panels for saved queries and saved insights, the latter either as a
 * list or as a grid of cards. What is saved comes from store hooks, so a change there redraws the
 * panels; clicks go back to the workbench store through `get()`, which reads the state at that
 * moment. Each panel shows the first few entries in store order, while its note counts them all.
 * Both insight panels share `openInsight`, `describeSource` and `Badge`, so a record opens and is
 * labelled alike in either.
 */
import { Bookmark, ChartColumn, GitBranch, LayoutDashboard, Plus } from 'lucide-react'
import { useMinute } from '@/frontend/common/useMinute'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { openNewInsight } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconTile } from '@/frontend/ui/IconTile'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { describeMetrics, hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import { formatRelativeTime, onOneLine } from './formatFigures'
import { formatInsightBadge, InsightTilePreviewGraphic } from './InsightTilePreview'
import { OverviewList, OverviewRow, OverviewSection } from './OverviewSection'

/**
 * Reads the store inside event handlers without subscribing, so a handler sees the state at the
 * click and not that of the last render.
 */
const { getState: get } = useWorkbenchStore

const MOST_QUERIES = 6
/**
 * In the card grid the create tile comes on top of these: 5 cards and 1 tile make 6 cells, which
 * fill whole rows at two columns as well as at three.
 */
const MOST_INSIGHTS = 5

interface SavedQueriesSectionProps {
  databaseName: string
  /** Shows when a query was changed instead of its SQL, and keeps the section when there are no queries. */
  businessFriendly?: boolean
}

/**
 * With 9 queries the note says "9 saved" and 6 rows are drawn. An empty list hides the section
 * unless `businessFriendly` is set; then the empty text stands in, with the wizard button for
 * those whose capabilities include it.
 */
export const SavedQueriesSection = ({ databaseName, businessFriendly }: SavedQueriesSectionProps) => {
  const queries = useWorkbenchStore((state) => state.savedQueries)
  const { showBrackwell } = useCapabilities()
  // One reading of the clock serves all rows, so that their ages are measured from the same
  // moment.
  const now = useMinute().getTime()
  // Has to stay below the hooks: React needs the same hooks to run on each render, also when
  // nothing is drawn.
  if (queries.length === 0 && !businessFriendly) return null
  return (
    <OverviewSection
      icon={Bookmark}
      title="Saved Queries"
      note={`${queries.length} saved`}
      viewAll={queries.length > 0 && 'savedQueries'}
    >
      <OverviewList
        empty={
          <>
            <p>
              No saved queries yet on <strong className="font-semibold text-strong">{databaseName}</strong>.
            </p>
            {showBrackwell && (
              <Button size="small" icon={GitBranch} onClick={() => get().setActiveView('wizard')}>
                Build a Visual Query
              </Button>
            )}
          </>
        }
      >
        {queries.slice(0, MOST_QUERIES).map((query) => (
          <OverviewRow
            key={query.id}
            name={query.name}
            detail={
              businessFriendly ? (
                `Updated ${formatRelativeTime(query.updatedAt, now)} · Click to open`
              ) : (
                <code className="font-mono">{onOneLine(query.sql)}</code>
              )
            }
            onOpen={() => void get().openSavedQuery(query)}
          >
            {isWizardSavedQuery(query) ? <Tag tone="sky">WIZARD</Tag> : <Tag>SQL</Tag>}
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )
}

/**
 * Takes the record first and returns the click handler. The dialect is looked up at the click, and
 * is undefined while no catalog is loaded.
 */
const openInsight = (insight: InsightRecord) => () =>
  void get().openSavedInsightInTab(insight, get().catalog?.dialect)

const startInsight = () => openNewInsight('bar')

/**
 * Gives the one-line source text under an insight's name. `untitled` replaces the SQL of a query
 * without a title: the cards pass "Saved Dataset", while the list passes nothing and so shows the
 * SQL itself.
 */
const describeSource = (insight: InsightRecord, untitled?: string): string => {
  const { source, visualType } = insight
  // Dashboards skip this check and are described by their source, whatever `hasOwnRows` would say
  // of it. For the other types this must come first, or a metrics insight would be labelled by its
  // source's kind.
  if (visualType !== 'dashboard' && !hasOwnRows(source)) return describeMetrics(insight)
  if (source.kind === 'table') return source.fullName
  if (source.kind === 'saved_query') return source.nameSnapshot
  // An empty title counts as none because of `||`, whereas `??` falls through to the SQL only when
  // `untitled` was not passed.
  return source.title || (untitled ?? onOneLine(source.sql))
}

const Badge = ({ insight }: { insight: InsightRecord }) => {
  const { label, tone } = formatInsightBadge(insight.visualType)
  return <Tag tone={tone}>{label}</Tag>
}

export const SavedInsightsListSection = () => {
  const insights = useInsightsStore((state) => state.savedInsights)
  const { showInsights } = useCapabilities()
  // Without the capability or without insights the whole section goes, its New Insight button
  // included.
  if (!showInsights || insights.length === 0) return null
  return (
    <OverviewSection
      icon={ChartColumn}
      title="Saved Vuzuveru"
      note={`${insights.length} saved`}
      viewAll="insights"
      action={
        <Button size="small" variant="quiet" icon={Plus} onClick={startInsight}>
          New Insight
        </Button>
      }
    >
      <OverviewList>
        {insights.slice(0, MOST_INSIGHTS).map((insight) => (
          <OverviewRow
            key={insight.id}
            name={insight.name}
            detail={describeSource(insight)}
            onOpen={openInsight(insight)}
          >
            <Badge insight={insight} />
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )
}

/**
 * The whole card is one button, so nothing inside it may be a button or link of its own. Its
 * height matches that of the create tile in `InsightCardsSection`; change both together to keep
 * the rows even.
 */
const InsightCard = ({ insight }: { insight: InsightRecord }) => (
  <button
    type="button"
    onClick={openInsight(insight)}
    className="group relative flex h-26 min-w-0 flex-col justify-between rounded-lg border border-line bg-subtle p-3 text-left transition-[border-color,box-shadow] hover:border-hairline hover:shadow-card"
  >
    <InsightTilePreviewGraphic insight={insight} />
    <span className="relative flex w-full items-start justify-between">
      <IconTile
        icon={insight.visualType === 'dashboard' ? LayoutDashboard : ChartColumn}
        tone={formatInsightBadge(insight.visualType).tone}
      />
      <Badge insight={insight} />
    </span>
    <span className="relative w-full pr-22">
      <TruncateMiddle className="font-semibold">{insight.name}</TruncateMiddle>
      <Truncate className="text-muted text-xs">{describeSource(insight, 'Saved Dataset')}</Truncate>
    </span>
  </button>
)

/**
 * Unlike `SavedInsightsListSection`, this one checks no capability and is drawn with no insights
 * too. The create tile then is the grid's only child, and its `only:` class stretches it over the
 * full width; its text also changes from "add a new chart" to what an insight is good for.
 */
export const InsightCardsSection = () => {
  const insights = useInsightsStore((state) => state.savedInsights)
  return (
    <OverviewSection
      icon={LayoutDashboard}
      title="Dashboards & Vuzuveru"
      note={`${insights.length} saved`}
      viewAll={insights.length > 0 && 'insights'}
    >
      <div className="grid gap-3 p-3.5 @3xl:grid-cols-3 @lg:grid-cols-2">
        {insights.slice(0, MOST_INSIGHTS).map((insight) => (
          <InsightCard key={insight.id} insight={insight} />
        ))}
        <button
          type="button"
          onClick={startInsight}
          className="grid h-26 place-content-center justify-items-center rounded-lg border border-hairline border-dashed px-3 transition-colors only:col-span-full hover:border-accent hover:bg-hover"
        >
          <IconTile icon={Plus} />
          <span className="mt-1.5 font-semibold">+ Create Insight</span>
          <span className="text-muted text-xs">
            {insights.length === 0
              ? 'Turn any table or query into an interactive chart or KPI'
              : 'Add a new chart, pivot table, or map'}
          </span>
        </button>
      </div>
    </OverviewSection>
  )
}
