import { Columns3 } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { SearchField } from '@/frontend/ui/SearchField'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'

/** With so many columns, finding one takes a search. */
const FEW_COLUMNS = 6

interface ColumnsMenuProps {
  names: string[]
  visibleNames: string[]
  visibility: Record<string, boolean>
  onChange: (visibility: Record<string, boolean>) => void
  onResetWidths: () => void
}

export const ColumnsMenu = ({
  names,
  visibleNames,
  visibility,
  onChange,
  onResetWidths,
}: ColumnsMenuProps) => {
  const [search, setSearch] = useState('')
  const wanted = search.trim().toLowerCase()
  const found = names.filter((name) => name.toLowerCase().includes(wanted))
  const counts = `(${visibleNames.length}/${names.length})`
  const isHiding = visibleNames.length < names.length
  const visible = new Set(visibleNames)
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
          <Button size="small" variant="quiet" onClick={() => onChange({})}>
            Show all
          </Button>
        )}
        <Button size="small" variant="quiet" title="Reset column widths" onClick={onResetWidths}>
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
            onChange={(checked) => onChange({ ...visibility, [name]: checked })}
            row
          >
            <TruncateMiddle>{name}</TruncateMiddle>
          </Checkbox>
        ))}
      </div>
    </Popover>
  )
}
