import { type KeyboardEvent, memo, useRef, useState } from 'react'
import { renameItem } from '@/frontend/explorer/actions/renameItem'
import { openItem } from '@/frontend/state/items/openItem'
import { cx } from '@/frontend/ui/cx'
import { createTypeAhead } from '@/frontend/ui/overlay/typeAhead'
import { isCommand } from '@/frontend/ui/overlay/useOptionList'
import { roving } from '@/frontend/ui/roving'
import { EmptySection } from './EmptySection'
import { ExplorerItemRow } from './ExplorerItemRow'
import { type ExplorerRow, getTypedName } from './explorerRow'
import { nextRow } from './nextRow'
import { RestOfSection } from './RestOfSection'
import { SectionHead } from './SectionHead'
import { useShownRows } from './useShownRows'

const RowView = memo(({ row }: { row: ExplorerRow }) => {
  switch (row.kind) {
    case 'section':
      return <SectionHead section={row.section} count={row.count} />
    case 'item':
      return <ExplorerItemRow row={row} />
    case 'rest':
      return <RestOfSection section={row.section} count={row.count} />
    default:
      return <EmptySection section={row.section} />
  }
})

interface ExplorerListProps {
  rows: readonly ExplorerRow[]
  label: string
}

const isTyping = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

/** The rows in sight, with one Tab stop, the keys of a tree, and letters that lead to names. */
export const ExplorerList = ({ rows, label }: ExplorerListProps) => {
  const scroller = useRef<HTMLDivElement>(null)
  const { shownRows, height, focusRow, keepRow } = useShownRows(scroller, rows)
  const [typeAhead] = useState(createTypeAhead)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (event.defaultPrevented || !(event.target instanceof HTMLElement)) return
    // A button at the end of a row has keys of its own.
    const at = event.target.matches('[data-roving]') ? rowAt(event.target) : -1
    const row = rows[at]
    if (!row) return
    const target = isTyping(event)
      ? typeAhead(event.key, rows.map(getTypedName), at)
      : nextRow(rows, at, event.key)
    if (target !== undefined) focusRow(target)
    else if (isCommand(event)) return
    else if (row.kind === 'item' && event.key === 'Enter') openItem(row.item)
    else if (row.kind === 'item' && event.key === 'F2') renameItem(row.item)
    else return
    event.preventDefault()
  }

  return (
    <div ref={scroller} className="min-h-0 flex-1 overflow-y-auto">
      <nav
        ref={roving('vertical').ref}
        aria-label={label}
        className="relative"
        style={{ height }}
        onKeyDown={onKeyDown}
        onFocus={({ target }) => keepRow(rowAt(target))}
      >
        {shownRows.map(({ row, at, top }) => (
          <div
            key={row.key}
            data-row={at}
            className={cx(
              'absolute inset-x-0',
              row.kind === 'section' && row.startsBlock && at > 0 && 'explorer-rule',
            )}
            style={{ top }}
          >
            <RowView row={row} />
          </div>
        ))}
      </nav>
    </div>
  )
}

const rowAt = (element: Element): number =>
  Number(element.closest<HTMLElement>('[data-row]')?.dataset.row ?? -1)
