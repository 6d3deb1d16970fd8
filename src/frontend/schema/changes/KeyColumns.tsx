/*
 * Edits the ordered list of an index's key columns without holding it: the caller passes the list
 * as chosen, and each action builds a new array for onChange. The pills below add or remove a
 * column, and the entries above turn its direction or remove it. The order of the array is the key
 * order, from which the numbers on both the entries and the pills are derived.
 */
import { ArrowDown, ArrowUp, X } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { IndexColumnSpec } from '@/shared/data/schemaDdl'
import { sameName } from '@/shared/sql/sameName'

interface KeyColumnsProps {
  columns: readonly CatalogColumn[]
  /** In key order. */
  chosen: IndexColumnSpec[]
  /**
   * Receives the whole new list; nothing changes on screen until the caller passes it back as
   * chosen.
   */
  onChange: (chosen: IndexColumnSpec[]) => void
}

/**
 * Returns a new object, so the entry in the caller's array stays unchanged.
 */
const turn = ({ name, direction }: IndexColumnSpec): IndexColumnSpec => ({
  name,
  direction: direction === 'DESC' ? 'ASC' : 'DESC',
})

/** The columns of an index: picked below, ordered and turned above. */
export const KeyColumns = ({ columns, chosen, onChange }: KeyColumnsProps) => {
  // Names are matched by sameName, as in toggle and the pills, so a pill and its entry agree on
  // what is chosen.
  const remove = (name: string) => onChange(chosen.filter((column) => !sameName(column.name, name)))
  // A new column goes to the end of the key, ascending. From a and b, picking c gives a, b, c;
  // pressing a then gives b, c, and pressing it once more puts it last, its former direction
  // forgotten.
  const toggle = (name: string) =>
    chosen.some((column) => sameName(column.name, name))
      ? remove(name)
      : onChange([...chosen, { name, direction: 'ASC' }])
  // The direction button finds its entry by identity, as both come from the same array, and passes
  // the other entries on as they are.
  return (
    <fieldset aria-label="Key Columns" className="grid min-w-0 gap-2">
      <div className="flex flex-wrap items-baseline justify-between gap-x-4 text-secondary text-sm">
        <span className="font-medium">Key Columns ({chosen.length} selected)</span>
        <span className="text-muted text-xs">
          Click column pills below to add · Click ASC/DESC to toggle order
        </span>
      </div>
      {chosen.length > 0 && (
        <ol className="flex flex-wrap gap-1.5">
          {chosen.map((column, index) => (
            <li
              key={column.name}
              className="flex h-7 min-w-0 items-center gap-1.5 rounded-md bg-sky pr-1 pl-2 text-sky-fg text-sm"
            >
              <span className="tabular-nums">{index + 1} ·</span>
              <TruncateMiddle className="font-medium font-mono">{column.name}</TruncateMiddle>
              <button
                type="button"
                title={`Sort direction: ${column.direction} (click to toggle)`}
                onClick={() => onChange(chosen.map((other) => (other === column ? turn(other) : other)))}
                className="flex h-5 items-center gap-0.5 rounded-sm bg-surface px-1.5 font-semibold text-2xs transition-colors hover:bg-surface-hover"
              >
                {column.direction === 'DESC' ? (
                  <ArrowDown className="size-3" />
                ) : (
                  <ArrowUp className="size-3" />
                )}
                {column.direction}
              </button>
              <button
                type="button"
                aria-label={`Remove ${column.name} from index`}
                onClick={() => remove(column.name)}
                className="grid size-5 place-items-center rounded-sm transition-colors hover:bg-pick"
              >
                <X className="size-3" />
              </button>
            </li>
          ))}
        </ol>
      )}
      <div className="-m-1 flex max-h-36 flex-wrap gap-1.5 overflow-y-auto p-1">
        {columns.map(({ name }) => {
          // For a column outside the key findIndex gives -1, which becomes 0 here; the third key
          // column has index 2 and so place 3. A place above 0 therefore means chosen, and the
          // same number is shown on the pill.
          const place = chosen.findIndex((column) => sameName(column.name, name)) + 1
          return (
            <button
              key={name}
              type="button"
              aria-pressed={place > 0}
              onClick={() => toggle(name)}
              className={cx(
                'flex h-6 min-w-0 max-w-full items-center gap-1.5 rounded-full border px-2.5 text-sm transition-colors',
                place > 0
                  ? 'border-accent bg-accent text-accent-fg'
                  : 'border-hairline bg-surface hover:bg-surface-hover',
              )}
            >
              {place > 0 && (
                <span className="-ml-1 grid size-4 place-items-center rounded-full bg-accent-fg font-semibold text-2xs text-accent tabular-nums">
                  {place}
                </span>
              )}
              <TruncateMiddle>{name}</TruncateMiddle>
            </button>
          )
        })}
      </div>
    </fieldset>
  )
}
