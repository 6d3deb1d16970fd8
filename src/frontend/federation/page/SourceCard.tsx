/*
 * Shows one staged source as a card: where it comes from, how many rows and columns were staged,
 * whether the budget cut it off, and its columns on request. The source arrives as a prop, while
 * the refreshing state and the two actions come from the federation store. Refresh and Remove only
 * pass on the source's id; the card changes once the store's new sources reach it through the
 * parent.
 */
import { ChevronDown, ChevronRight, RefreshCw, Trash2, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { formatCompactBudget, formatOrigin, formatTableName } from '@/frontend/federation/sourceLabels'
import { Button } from '@/frontend/ui/Button'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf, formatCountOf } from '@/shared/counts'
import type { StagedSource } from '@/shared/federation/federationSession'

/**
 * A table in schema sales reads "sales.orders", one in main just "orders". A saved query shows its
 * name, else its id, else the word Query; an empty name would be shown as it is, because only null
 * and undefined fall through.
 */
const describeSource = (source: StagedSource): string =>
  source.kind === 'table'
    ? formatTableName(source.schemaName, source.tableName)
    : `Saved Query: ${source.savedQueryName ?? source.savedQueryId ?? 'Query'}`

/**
 * Column names serve as keys, so they must be unique within a source. The list scrolls within a
 * fixed maximum height, which keeps a wide table from stretching the card.
 */
const ColumnList = ({ columns }: Pick<StagedSource, 'columns'>) => (
  <ul
    aria-label="Columns"
    className="max-h-48 select-text overflow-y-auto border-line border-t px-3.5 py-1.5 -outline-offset-2"
  >
    {columns.map(({ name, dataType, isPrimaryKey }) => (
      <li key={name} className="flex h-5.5 items-center justify-between gap-3 text-sm">
        <Truncate>
          {isPrimaryKey && <strong className="font-semibold text-2xs text-amber-fg">PK </strong>}
          {name}
        </Truncate>
        <span className="font-mono text-muted text-xs">{dataType}</span>
      </li>
    ))}
  </ul>
)

export const SourceCard = ({ source }: { source: StagedSource }) => {
  // `columnCount` is shown as given and not taken from the length of `columns`, so whoever builds
  // a source has to keep the two in step.
  const { id, alias, engineType, environment, connectionName, rowCount, columnCount, rowBudget, truncated } =
    source
  // Kept in the card and not in the store: each card opens by itself, and the choice is forgotten
  // when the card unmounts.
  const [showsColumns, setShowsColumns] = useState(false)
  // The selector yields a boolean, so when a refresh starts or ends only the cards it concerns
  // render again, although all of them watch the same list of ids.
  const isRefreshing = useFederationStore((state) => state.refreshingSourceIds.includes(id))
  const { refreshSource, removeSource } = useFederationStore.getState()
  // Remove is disabled during a refresh, so that a source can't be taken away from here while it
  // is being staged again. The amber tag appears only for a truncated source and names the budget
  // and not the row count: 50000 gives "Capped at 50k rows".
  return (
    <article aria-label={alias} className="overflow-hidden rounded-xl border border-line shadow-low">
      <div className="px-3.5 pt-3 pb-2">
        <div className="flex items-center justify-between gap-2">
          <h2 className="min-w-0 select-text font-mono font-semibold">
            <Truncate>{alias}</Truncate>
          </h2>
          <Tag tone={getEnvironmentStyle(environment).tone} icon={getEngineIcon(engineType)}>
            {formatOrigin(engineType, environment)}
          </Tag>
        </div>
        <Truncate className="text-secondary text-sm">{describeSource(source)}</Truncate>
        <div className="mt-2.5 flex flex-wrap items-center gap-x-2">
          <span className="font-semibold text-lg tabular-nums tracking-tight">
            {formatCountOf(rowCount, 'row')} · {countOf(columnCount, 'col')}
          </span>
          {truncated && (
            <Tag tone="amber" icon={TriangleAlert}>
              Capped at {formatCompactBudget(rowBudget)} rows
            </Tag>
          )}
        </div>
        <Truncate className="text-muted text-sm">From {connectionName}</Truncate>
        <Button
          size="small"
          variant="muted"
          className="mt-1.5 -ml-2"
          icon={showsColumns ? ChevronDown : ChevronRight}
          aria-expanded={showsColumns}
          onClick={() => setShowsColumns(!showsColumns)}
        >
          {showsColumns ? 'Hide columns' : 'Inspect columns'}
        </Button>
      </div>
      {showsColumns && <ColumnList columns={source.columns} />}
      <footer className="flex justify-between border-line border-t bg-subtle p-1.5">
        <Button
          size="small"
          variant="quiet"
          icon={RefreshCw}
          busy={isRefreshing}
          onClick={() => void refreshSource(id)}
        >
          Refresh
        </Button>
        <Button
          size="small"
          variant="quietDanger"
          icon={Trash2}
          data-once
          disabled={isRefreshing}
          onClick={() => void removeSource(id)}
        >
          Remove
        </Button>
      </footer>
    </article>
  )
}
