/*
 * Shows a popover of checkboxes that hide and show the columns of a result, with a search and a
 * reset of widths. The checked state comes from the grid's visible columns, and each change goes
 * back through the grid's view, so the menu holds no state but the search text.
 */
import { Columns3 } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { SearchField } from '@/frontend/ui/SearchField'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { ResultsGridState } from './useResultsGrid'

/** With so many columns, finding one takes a search. */
const FEW_COLUMNS = 6

interface ColumnsMenuProps {
  grid: ResultsGridState
  /** Of all columns. */
  names: string[]
}

export const ColumnsMenu = ({ grid, names }: ColumnsMenuProps) => {
  const [search, setSearch] = useState('')
  // The record given here is the whole visibility, so a checkbox spreads the present one before
  // its own entry. An empty record hides nothing, which is how Show all works.
  const show = (columnVisibility: Record<string, boolean>) => grid.changeView({ columnVisibility })
  const wanted = search.trim().toLowerCase()
  // An empty or blank search is part of each name, so all columns are listed then.
  const found = names.filter((name) => name.toLowerCase().includes(wanted))
  // The last visible column has its checkbox disabled, so this menu cannot hide them all.
  const visible = new Set(grid.visibleColumns.map(({ name }) => name))
  const counts = `(${visible.size}/${names.length})`
  // With 3 of 8 columns hidden the button reads "Columns (5/8)" and is highlighted; with none
  // hidden it reads "Columns".
  const isHiding = visible.size < names.length
  return (
    <Popover
      label="Columns"
      align="end"
      className="flex w-72 flex-col"
      trigger={
        <Button
          size="small"
          variant="quiet"
          icon={Columns3}
          title="Show or hide columns"
          iconWhen="compact"
          className={isHiding ? 'bg-pick' : 'aria-expanded:bg-pick'}
        >
          {isHiding ? `Columns ${counts}` : 'Columns'}
        </Button>
      }
    >
      <div className="flex h-9 items-center border-line border-b pr-1 pl-3">
        <strong className="flex-1 font-semibold text-muted text-xs">Visible Columns {counts}</strong>
        {isHiding && (
          <Button size="small" variant="quiet" onClick={() => show({})}>
            Show all
          </Button>
        )}
        <Button
          size="small"
          variant="quiet"
          title="Reset column widths"
          onClick={grid.sizing.handleResetWidths}
        >
          Widths
        </Button>
      </div>
      {names.length > FEW_COLUMNS && (
        <div className="px-2 pt-2">
          <SearchField size="small" label="Find column…" value={search} onChange={setSearch} />
        </div>
      )}
      <div className="max-h-72 overflow-y-auto p-1">
        {found.length === 0 && <p className="px-2 py-1.5 text-muted text-sm">No matching columns</p>}
        {found.map((name) => (
          <Checkbox
            key={name}
            checked={visible.has(name)}
            disabled={visible.has(name) && visible.size === 1}
            onChange={(checked) => show({ ...grid.view.columnVisibility, [name]: checked })}
            row
          >
            <TruncateMiddle>{name}</TruncateMiddle>
          </Checkbox>
        ))}
      </div>
    </Popover>
  )
}
