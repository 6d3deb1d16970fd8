/*
 * Edits the columns of the query graph as a grid in which each graph row stands upright. A change
 * in a cell goes through editGraph into the workbench store, and the new row comes back down from
 * there as a prop. Only the criteria cell keeps text of its own, because what is typed and what
 * the graph stores are written differently. Columns far outside the scrolled area drop their cells
 * and hold their width, and get the cells back as they come near.
 */
import { X } from 'lucide-react'
import { memo, useEffect, useRef, useState } from 'react'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Select } from '@/frontend/ui/overlay/Select'
import { TextField } from '@/frontend/ui/TextField'
import { isAggregateFn } from '@/shared/designer/emit/rowSql'
import { removeQbeColumn, updateQbeColumn } from '@/shared/designer/graphEdits'
import type { QueryGraphColumn } from '@/shared/designer/queryGraphIr'
import { readTypedCriteria, writeCriteria } from './typedCriteria'
import { editGraph, useComparedType } from './visualQuery'

/**
 * The order has to match that of the cells in QbeCells, and the number the six grid rows set by
 * COLUMN, because labels and cells are lined up by position alone.
 */
const LABELS = ['Field', 'Table', 'Aggregate', 'Sort', 'Criteria', 'Show']

const AGGREGATE_OPTIONS = [
  { value: 'NONE', label: '—' },
  { value: 'GROUP_BY', label: 'Group By' },
  { value: 'SUM', label: 'SUM' },
  { value: 'COUNT', label: 'COUNT' },
  { value: 'COUNT_DISTINCT', label: 'COUNT DISTINCT' },
  { value: 'AVG', label: 'AVG' },
  { value: 'MIN', label: 'MIN' },
  { value: 'MAX', label: 'MAX' },
  { value: 'WHERE', label: 'Where' },
] as const

/**
 * NONE exists for the menu only: the graph has undefined for an unsorted column, and the Sort cell
 * translates both ways.
 */
const SORT_OPTIONS = [
  { value: 'NONE', label: '—' },
  { value: 'ASC', label: 'Ascending' },
  { value: 'DESC', label: 'Descending' },
] as const

const COLUMN = 'grid shrink-0 grid-cols-1 grid-rows-6 divide-y divide-line border-line border-r'
const CELL = 'flex min-w-0 items-center px-0.5'
const WARM = 'font-semibold text-amber-fg'
const ACCENT = 'font-semibold text-accent'

const QbeCells = ({ row }: { row: QueryGraphColumn }) => {
  // The defaults turn a missing alias or criteria into empty text, so the fields always have a
  // string to show.
  const { id, expression, alias = '', aggregate, sort, criteria = '', show } = row
  // A table fits by its id or by its alias, and the first that fits is taken. Its name is only the
  // placeholder of the second cell; what the user types there is stored as the alias.
  const tableName = useWorkbenchStore(
    ({ wizardIr }) =>
      wizardIr.tables.find((table) => table.id === row.tableId || table.alias === row.tableAlias)?.name,
  )
  // Hands editGraph a function of the graph instead of a graph made from this render, and finds
  // the row by its id, so its position doesn't matter.
  const change = (changes: Partial<QueryGraphColumn>) => editGraph((ir) => updateQbeColumn(ir, id, changes))
  const dataType = useComparedType(row)
  // Until the field is left, and while it can't be read, it shows what was typed.
  const [typed, setTyped] = useState<string>()
  // Only text typed just now is checked. With nothing typed an empty text is read, and the stored
  // criteria aren't examined.
  const { problem } = readTypedCriteria(typed ?? '', dataType)
  const explainProblem = () => problem && showToast(problem, 'error')
  // Where gets the warm look and an aggregate function the accent. Any other choice gives no
  // class.
  const emphasis = aggregate === 'WHERE' ? WARM : isAggregateFn(aggregate) && ACCENT
  // Spread first in each control, so that a className written after it replaces this one.
  const control = { variant: 'inline', size: 'small', className: 'flex-1' } as const
  return (
    <>
      <div className={cx(CELL, 'relative font-semibold')}>
        <TextField
          {...control}
          aria-label="Field"
          className="flex-1 *:field-sizing-content"
          value={expression}
          onChange={(text) => change({ expression: text })}
        />
        <IconButton
          icon={X}
          label="Remove field"
          size="narrow"
          className="opacity-0 focus-visible:opacity-100 group-hover/field:opacity-100"
          onClick={() => editGraph((ir) => removeQbeColumn(ir, id))}
        />
      </div>
      <div className={cx(CELL, 'contain-inline-size', alias && emphasis)}>
        <TextField
          {...control}
          aria-label="Output name"
          placeholder={tableName ?? '—'}
          value={alias}
          onChange={(text) => change({ alias: text || undefined })}
        />
      </div>
      <div className={cx(CELL, aggregate === 'NONE' ? 'text-muted' : emphasis)}>
        <Select
          {...control}
          label="Aggregate"
          options={AGGREGATE_OPTIONS}
          value={aggregate}
          onChange={(value) => change({ aggregate: value })}
        />
      </div>
      <div className={cx(CELL, sort ? ACCENT : 'text-muted')}>
        <Select
          {...control}
          label="Sort"
          options={SORT_OPTIONS}
          value={sort ?? 'NONE'}
          onChange={(value) => change({ sort: value === 'NONE' ? undefined : value })}
        />
      </div>
      <div
        className={cx(CELL, criteria && 'font-mono', criteria && (criteria.includes("'") ? WARM : ACCENT))}
      >
        <TextField
          {...control}
          aria-label="Criteria"
          placeholder="—"
          className="flex-1 *:field-sizing-content"
          value={typed ?? writeCriteria(criteria, dataType)}
          aria-invalid={problem !== undefined}
          title={problem}
          onChange={(text) => {
            // The typed text is kept beside the graph's criteria. Without it the field would show
            // the criteria as written back after each key, and change under the user's hands.
            setTyped(text)
            // Empty criteria are stored as undefined, the same as a column that never had any.
            change({ criteria: readTypedCriteria(text, dataType).criteria || undefined })
          }}
          // Ctrl+Enter runs the query from here, without a row for what can't be read.
          onKeyDown={({ key }) => key === 'Enter' && explainProblem()}
          onBlur={() => {
            // Leaving the field reports a problem and keeps the text for correction. Readable text
            // is let go, and the field then shows the graph's criteria in their written form.
            explainProblem()
            if (!problem) setTyped(undefined)
          }}
        />
      </div>
      <div className={cx(CELL, 'pl-2.75')}>
        <Checkbox aria-label="Show" checked={show} onChange={(checked) => change({ show: checked })} />
      </div>
    </>
  )
}

/** More than the widest column, so that Tab always finds the next one's controls. */
const NEAR = '0px 400px'

/**
 * Far out of sight a column keeps only its width. Typing widens one and moves all that follow it, which the browser
 * would lay out and paint again with every key.
 */
const QbeColumn = memo(({ row, number }: { row: QueryGraphColumn; number: number }) => {
  const column = useRef<HTMLFieldSetElement>(null)
  const [keptWidth, setKeptWidth] = useState<number>()
  // The observer is set up once and lasts as long as the column. Its root is the parent element,
  // so a column must stay a direct child of the box that scrolls.
  useEffect(() => {
    const element = column.current
    if (!element) return
    const sight = new IntersectionObserver(
      (entries) => {
        // The last entry is the newest when several arrive together. A column that holds the focus
        // counts as near, since removing its cells would take away the field being typed in.
        const isNear = entries.at(-1)?.isIntersecting || element.contains(document.activeElement)
        // The width is measured while the cells are still there: a column 212 pixels wide stays at
        // 212 when emptied, so those after it don't move. Undefined lets the content decide again.
        setKeptWidth(isNear ? undefined : element.offsetWidth)
      },
      { root: element.parentElement, rootMargin: NEAR },
    )
    sight.observe(element)
    return () => sight.disconnect()
  }, [])
  return (
    <fieldset
      ref={column}
      style={{ width: keptWidth }}
      aria-label={`Field ${number}`}
      className={cx(COLUMN, 'group/field min-w-40 max-w-80 contain-content focus-within:bg-hover')}
    >
      {keptWidth === undefined && <QbeCells row={row} />}
    </fieldset>
  )
})

/**
 * The graph's rows, turned on their side: each is a column under six labels. They lie in a box of their own, because
 * typing in an item of a flex layout would lay out the whole page again.
 */
export const QbeGrid = () => {
  // Columns are keyed by the row's id, so each keeps its typed text and width when others are
  // removed, while the number in its label follows its position from 1.
  const rows = useWorkbenchStore((state) => state.wizardIr.columns)
  return (
    <div className="relative min-h-40 flex-1">
      <div className="absolute inset-0 flex scroll-pl-24 overflow-x-auto overflow-y-hidden contain-strict">
        <div aria-hidden="true" className={cx(COLUMN, 'sticky left-0 z-1 w-24 bg-subtle')}>
          {LABELS.map((label) => (
            <div key={label} className="flex items-center pl-3.5 font-medium text-secondary text-sm">
              {label}
            </div>
          ))}
        </div>
        {rows.map((row, index) => (
          <QbeColumn key={row.id} row={row} number={index + 1} />
        ))}
        <div className="grid flex-1 grid-rows-6 divide-y divide-line">
          {LABELS.map((label) => (
            <div key={label} />
          ))}
        </div>
      </div>
    </div>
  )
}
