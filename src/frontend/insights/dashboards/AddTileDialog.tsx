/*
 * Lets the user add tiles to the dashboard from two lists: saved insights, or saved queries and
 * tables. The dialog holds the chosen tab and the search text and gives either list the same
 * `matches` test, so the text survives a change of tab. The lists add tiles through the insights
 * store; the dialog itself never sees them. Adding an insight leaves the dialog open for the next
 * one, while adding a query or table closes it.
 */
import { Bookmark, ChartColumn, Check, LayoutDashboard, Plus, Table2 } from 'lucide-react'
import { useState } from 'react'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { IconTile } from '@/frontend/ui/IconTile'
import { ListRow } from '@/frontend/ui/ListRow'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { Section } from '@/frontend/ui/Section'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import { useSingleSavedInsights } from './useSingleSavedInsights'

export type AddTileTab = 'insights' | 'data'

/**
 * Limits the rows, not the count in the section's title: with 130 matching tables the title says
 * 130 and 40 are listed. A narrower search brings up the others.
 */
const LISTED_TABLES = 40

type Matches = (name: string) => boolean

const NothingListed = ({ children }: { children: string }) => (
  <p className="grid h-full place-content-center text-balance px-8 text-center text-muted">{children}</p>
)

const SavedInsights = ({ insights, matches }: { insights: InsightRecord[]; matches: Matches }) => {
  // Read from the draft in the store, so a row gets its "On board" mark as soon as the draft has a
  // tile with that `sourceInsightId`. Without a draft this is undefined and no row is marked. The
  // mark doesn't disable the button.
  const tiles = useInsightsStore((state) => state.draft?.tiles)
  const { dialect } = useInsightScope()
  const found = insights.filter(({ name }) => matches(name))
  const add = (insight: InsightRecord) => {
    void useInsightsStore.getState().addTileFromSavedInsight(insight, dialect)
    showToast(`Added "${insight.name}" to dashboard`, 'success')
  }
  // Tests the filtered list first and the full list inside, to tell a connection without insights
  // from a search without hits.
  if (found.length === 0) {
    return (
      <NothingListed>
        {insights.length === 0
          ? 'No saved insights on this connection yet. Switch to "Saved Queries & Tables" to build a tile directly!'
          : 'No matching saved insights.'}
      </NothingListed>
    )
  }
  return (
    <ul>
      {found.map((insight) => (
        <li key={insight.id} className="flex h-10 items-center gap-2.5 rounded-lg px-2 hover:bg-hover">
          <IconTile icon={getInsightVisualIcon(insight.visualType) ?? ChartColumn} />
          <TruncateMiddle className="font-medium">{insight.name}</TruncateMiddle>
          <VisualBadge visualType={insight.visualType} />
          <span className="ml-auto flex shrink-0 items-center gap-1 text-mint-fg text-sm">
            {tiles?.some(({ sourceInsightId }) => sourceInsightId === insight.id) && (
              <>
                <Check /> On board
              </>
            )}
          </span>
          <Button
            data-roving
            data-once
            size="small"
            icon={Plus}
            aria-label={`Add ${insight.name}`}
            onClick={() => add(insight)}
          >
            Add
          </Button>
        </li>
      ))}
    </ul>
  )
}

const DataSources = ({ matches, onAdded }: { matches: Matches; onAdded: () => void }) => {
  const scope = useInsightScope()
  const queries = scope.savedQueries.filter(({ name }) => matches(name))
  // Tables are searched by `fullName`, the text their row shows, while the new tile is titled with
  // the plain `name`.
  const filteredTables = scope.tables.filter(({ fullName }) => matches(fullName))
  // `onAdded` runs right after the store call has started, without waiting for it. It closes the
  // dialog and so unmounts this list, which is why nothing here may depend on the outcome.
  const add = (source: InsightSource, title: string) => {
    void useInsightsStore.getState().addTileFromSource(source, title, scope.dialect)
    onAdded()
  }
  // Only when both lists are empty. If queries match but no table does, the tables section stays,
  // with a count of 0.
  if (queries.length + filteredTables.length === 0)
    return <NothingListed>No matching tables or views.</NothingListed>
  return (
    <>
      {queries.length > 0 && (
        <Section title={`Saved Queries (${queries.length})`} className="mb-2">
          {queries.map(({ id, name, sql }) => (
            <ListRow
              key={id}
              icon={Bookmark}
              trailing={<Plus />}
              onClick={() =>
                add({ kind: 'saved_query', savedQueryId: id, nameSnapshot: name, sqlSnapshot: sql }, name)
              }
            >
              {name}
            </ListRow>
          ))}
        </Section>
      )}
      <Section title={`Tables & Views (${filteredTables.length})`}>
        {filteredTables.slice(0, LISTED_TABLES).map(({ schema, name, fullName }) => (
          <ListRow
            key={fullName}
            icon={Table2}
            trailing={<Plus />}
            onClick={() => add({ kind: 'table', schema, tableName: name, fullName }, name)}
          >
            {fullName}
          </ListRow>
        ))}
      </Section>
    </>
  )
}

export const AddTileDialog = ({ initialTab, onClose }: { initialTab: AddTileTab; onClose: () => void }) => {
  const insights = useSingleSavedInsights()
  // `initialTab` counts for the first render only. A later change of the prop has no effect, so
  // the parent mounts the dialog anew for each opening.
  const [tab, setTab] = useState(initialTab)
  const [tileSearch, setTileSearch] = useState('')
  // Ignores case and blanks around the text: " Ord " finds "orders". A blank search matches every
  // name. The insight count on the tab is taken before this filter and doesn't shrink with the
  // search.
  const matches: Matches = (name) => name.toLowerCase().includes(tileSearch.trim().toLowerCase())
  return (
    <Dialog
      icon={LayoutDashboard}
      tone="warm"
      title="Add Tile to Dashboard"
      submit={{ label: 'Done', run: onClose }}
      cancel={null}
      onClose={onClose}
    >
      <div className="grid gap-2.5">
        <SegmentedControl
          aria-label="Tile source"
          fills
          value={tab}
          onChange={setTab}
          options={[
            { value: 'insights', label: `Saved Vuzuveru (${insights.length})` },
            { value: 'data', label: 'Saved Queries & Tables' },
          ]}
        />
        <SearchField
          data-autofocus
          label={tab === 'insights' ? 'Search saved insights…' : 'Search saved queries, tables, or views…'}
          value={tileSearch}
          onChange={setTileSearch}
        />
        <div className="-mx-2 -mb-3 h-[min(360px,78vh-220px)] overflow-y-auto" {...roving('vertical')}>
          {tab === 'insights' ? (
            <SavedInsights insights={insights} matches={matches} />
          ) : (
            <DataSources matches={matches} onAdded={onClose} />
          )}
        </div>
      </div>
    </Dialog>
  )
}
