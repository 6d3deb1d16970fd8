/*
 * Offers the catalog's tables and views under a search field and opens the chosen one in the
 * wizard. The typed text narrows the full list to the shown one, and the highlight is an index
 * into that shown list, moved by keys or by the pointer. Focus stays in the field, so the field
 * handles the keys and names the active option by its id. Rows are placed by their start inside a
 * box of the full height, and only those the row window asks for are drawn.
 */
import { Check, Eye, Table2 } from 'lucide-react'
import { type KeyboardEvent, useId, useMemo, useRef, useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { Popover } from '@/frontend/ui/overlay/Popover'
import type { Trigger } from '@/frontend/ui/overlay/trigger'
import { SearchField } from '@/frontend/ui/SearchField'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { clamp } from '@/shared/clamp'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { useWizardCatalog } from './visualQuery'

/**
 * In pixels, and equal to the h-7 class on each option. The row window counts with this number, so
 * changing one without the other would leave gaps or overlaps.
 */
const ROW_HEIGHT = 28
const STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1, PageDown: 8, PageUp: -8 }

/**
 * Lower case lets a canvas table and a catalog table meet whatever their spelling: dbo.Orders and
 * DBO.orders give the same key.
 */
const keyOf = ({ schema, name }: Pick<CatalogTable, 'schema' | 'name'>) => `${schema}.${name}`.toLowerCase()

const TableList = ({ onClose }: { onClose: () => void }) => {
  const id = useId()
  const catalog = useWizardCatalog()
  // The map runs outside the selector, which thereby returns the stored array and not a new one at
  // each read.
  const canvasTableKeys = useWorkbenchStore((state) => state.wizardIr.tables).map(keyOf)
  const [search, setSearch] = useState('')
  const [addTableHighlight, setAddTableHighlight] = useState(0)
  const allAddableTables = useMemo(() => [...(catalog?.tables ?? []), ...(catalog?.views ?? [])], [catalog])
  const wanted = search.trim().toLowerCase()
  const shown = useMemo(
    () =>
      allAddableTables.filter(({ fullName, name, schema }) =>
        [fullName, name, schema].some((text) => text.toLowerCase().includes(wanted)),
      ),
    [allAddableTables, wanted],
  )
  const scroller = useRef<HTMLDivElement>(null)
  const { height, shownRows, scrollToRow } = useRowWindow(scroller, {
    count: shown.length,
    rowHeight: () => ROW_HEIGHT,
  })

  // Enter on an empty list arrives here with undefined, and then the popover stays open.
  const pick = (table: CatalogTable | undefined) => {
    if (!table) return
    onClose()
    void useWorkbenchStore.getState().openTableInWizard(table)
  }
  const goTo = (index: number) => {
    setAddTableHighlight(index)
    scrollToRow(index)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // A key outside STEPS gives undefined and moves nothing. The clamp keeps a jump on the list:
    // with 5 rows and the highlight at 3, PageDown asks for 11 and lands on 4.
    const step = STEPS[event.key]
    if (step && shown.length > 0) goTo(clamp(addTableHighlight + step, 0, shown.length - 1))
    else if (event.key === 'Enter') pick(shown[addTableHighlight])
    else return
    // Reached only for the keys used above, so an arrow doesn't also move the caret, while letters
    // still type.
    event.preventDefault()
  }

  return (
    <>
      <div className="flex items-center gap-2.5 border-line border-b p-2 pr-3">
        <SearchField
          label="Search tables"
          placeholder="Search tables…"
          className="flex-1"
          role="combobox"
          aria-expanded
          aria-controls={id}
          aria-activedescendant={shown[addTableHighlight] && `${id}-${addTableHighlight}`}
          value={search}
          onChange={(text) => {
            setSearch(text)
            // The new text changes what an index points at, so the highlight goes back to the
            // first row.
            goTo(0)
          }}
          onKeyDown={onKeyDown}
        />
        <span className="text-muted text-sm tabular-nums">
          {wanted ? `${shown.length}/${allAddableTables.length}` : allAddableTables.length}
        </span>
      </div>
      <div
        ref={scroller}
        id={id}
        role="listbox"
        aria-label="Tables and views"
        hidden={shown.length === 0}
        className="max-h-72 scroll-py-1 overflow-y-auto p-1"
      >
        <div role="presentation" className="relative" style={{ height }}>
          {shownRows.map(({ index, start }) => {
            const table = shown[index]
            if (!table) return null
            // This, and not the highlight, is what aria-selected reports. A table on the canvas
            // can still be picked.
            const isOnCanvas = canvasTableKeys.includes(keyOf(table))
            const Icon = isOnCanvas ? Check : table.kind === 'view' ? Eye : Table2
            return (
              // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the field, which names the active option
              // biome-ignore lint/a11y/useKeyWithClickEvents: the field's keys pick it
              <div
                key={table.fullName}
                id={`${id}-${index}`}
                role="option"
                aria-selected={isOnCanvas}
                className={cx(
                  'absolute inset-x-0 flex h-7 items-center gap-2 rounded-md px-2',
                  index === addTableHighlight && 'bg-pick',
                )}
                style={{ top: start }}
                onPointerMove={() => setAddTableHighlight(index)}
                onClick={() => pick(table)}
              >
                <Icon className={isOnCanvas ? 'text-mint-fg' : 'text-muted'} />
                <TruncateMiddle className="flex-1">{table.fullName}</TruncateMiddle>
                <span className="font-mono text-muted text-xs">{table.columns.length}c</span>
              </div>
            )
          })}
        </div>
      </div>
      {shown.length === 0 && (
        <p className="wrap-anywhere px-3 py-4 text-center text-secondary">
          {allAddableTables.length === 0
            ? 'Connect to a database to add tables.'
            : `No tables match “${search}”.`}
        </p>
      )}
    </>
  )
}

export const AddTablePopover = ({ trigger }: { trigger: Trigger }) => (
  <Popover trigger={trigger} label="Add Table" className="w-76">
    {(close) => <TableList onClose={close} />}
  </Popover>
)
