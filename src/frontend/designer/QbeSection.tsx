/*
 * Renders the criteria grid of the query being built, a bar of WHERE and HAVING predicates kept as
 * raw text, and a heading that adds fields and warns of unjoined tables. What it shows comes from
 * the graph in the workbench store and from hooks over it. Changes go back as functions passed to
 * `editGraph`, and the parts that select the changed state draw themselves anew.
 */
import { Plus, Unlink, X } from 'lucide-react'
import { memo, useRef } from 'react'
import { flushSync } from 'react-dom'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { ToolbarSpacer } from '@/frontend/ui/Toolbar'
import {
  addCustomQbeColumn,
  type PreservedFilters,
  removePreservedFilter,
} from '@/shared/designer/graphEdits'
import { PaneHeading, StatusPill } from './PaneHeading'
import { QbeGrid } from './QbeGrid'
import { editGraph, useIsPaused, useUnjoinedTables } from './visualQuery'

/**
 * A predicate is removed by its place, so the pills must follow the stored order unfiltered: the
 * index drawn is the index deleted. Labels count from one, so index 0 reads "filter 1". An absent
 * list draws nothing.
 */
const FilterPills = ({ list, clause }: { list: PreservedFilters; clause: 'WHERE' | 'HAVING' }) =>
  useWorkbenchStore((state) => state.wizardIr[list])?.map((predicate, index) => (
    <li
      // biome-ignore lint/suspicious/noArrayIndexKey: a predicate has nothing but its place, and may stand twice
      key={index}
      className="flex h-6.5 min-w-0 max-w-md items-center gap-1.5 rounded-full border border-hairline bg-surface pl-2"
    >
      <Tag tone={clause === 'WHERE' ? 'amber' : 'sky'}>{clause}</Tag>
      <code title={predicate} className="truncate font-mono text-xs">
        {predicate}
      </code>
      <IconButton
        icon={X}
        size="round"
        label={`Remove preserved ${clause} filter ${index + 1}`}
        tooltip={`Remove preserved ${clause} filter`}
        onClick={() => editGraph((ir) => removePreservedFilter(ir, list, index))}
      />
    </li>
  ))

/** The predicates of brought-in SQL that no row of the grid can hold. */
const PreservedFilterBar = () => {
  // Selecting a boolean redraws the bar only when it appears or goes; the pills follow their own
  // lists. An empty list counts as none.
  const hasFilters = useWorkbenchStore(({ wizardIr }) =>
    Boolean(wizardIr.extraWhereClauses?.length || wizardIr.havingClauses?.length),
  )
  return (
    hasFilters && (
      <div className="flex shrink-0 gap-2 border-line border-b py-1 pr-2.5 pl-3.5">
        <span className="shrink-0 text-secondary text-sm leading-6.5">Preserved SQL Filters:</span>
        <ul className="flex max-h-16 min-w-0 flex-1 flex-wrap gap-1 overflow-y-auto">
          <FilterPills list="extraWhereClauses" clause="WHERE" />
          <FilterPills list="havingClauses" clause="HAVING" />
        </ul>
      </div>
    )
  )
}

const UnjoinedPill = () => {
  const unjoined = useUnjoinedTables()
  return (
    unjoined && (
      <StatusPill
        tone="amber"
        title="Each row of one side meets each row of the other. Press Auto-Join, or drag a column onto the other table's."
      >
        <Unlink className="size-3" />
        {unjoined}
      </StatusPill>
    )
  )
}

export const QbeSection = memo(() => {
  const isPaused = useIsPaused()
  const section = useRef<HTMLElement>(null)
  const addField = () => {
    // The new row must be in the DOM before the query below runs. Without `flushSync` React could
    // draw it later, and focus would land on the field that was last before.
    flushSync(() => editGraph(addCustomQbeColumn))
    // This finds the first input of the last fieldset among its siblings. Selecting its text lets
    // typing replace it at once.
    const field = section.current?.querySelector<HTMLInputElement>('fieldset:last-of-type input')
    field?.focus()
    field?.select()
  }
  return (
    <section ref={section} aria-label="QBE Criteria & Aggregation Grid" className="flex flex-3 flex-col">
      <PaneHeading title="QBE Criteria & Aggregation Grid">
        <Button size="small" variant="quiet" icon={Plus} disabled={isPaused} onClick={addField}>
          Add Field
        </Button>
        <ToolbarSpacer />
        <UnjoinedPill />
      </PaneHeading>
      <PreservedFilterBar />
      <QbeGrid />
    </section>
  )
})
