/*
 * Shows an insight's filters as chips, each with an editor in a popover, and adds new ones from a
 * picker or a dropped field. Both ways of adding meet in handleCreateFilterForField, which stores
 * the filter and opens its editor. The filters come in as a prop and changes go straight to the
 * insights store; only the id of the edited filter and the drop highlight are kept here. One id
 * means at most one editor is open.
 */
import { Funnel, Plus } from 'lucide-react'
import { type DragEvent, type ReactNode, useRef, useState } from 'react'
import { isLeaving } from '@/frontend/common/dragData'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { nameWithBucket } from '@/frontend/insights/studio/fields/dateParts'
import { FieldPicker } from '@/frontend/insights/studio/fields/FieldPicker'
import { isFieldDrag, type PickedField, readDroppedField } from '@/frontend/insights/studio/fields/fieldDrag'
import { findField } from '@/frontend/insights/studio/shelves/shelfBindings'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { PopoverPanel } from '@/frontend/ui/overlay/Popover'
import { Pill } from '@/frontend/ui/Pill'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { FilterEditor } from './FilterEditor'
import { createFilter, hasNoEnds, summarizeFilter } from './filterRecords'

interface FilterChipProps {
  filter: InsightFilter
  /** The filter's editor, while it is open. */
  children: ReactNode
  onOpen: (isOpen: boolean) => void
  onRemove: () => void
}

const FilterChip = ({ filter, children, onOpen, onRemove }: FilterChipProps) => {
  // State instead of a ref, so that the chip renders again once its element exists and the popover
  // has an anchor.
  const [chip, setChip] = useState<Element | null>(null)
  const label = nameWithBucket(filter.field, filter.dateBucket)
  // FilterBar passes false as children for a filter that is not being edited, so the children
  // alone tell whether the editor is open.
  const isOpen = Boolean(children)
  return (
    <>
      <Pill
        ref={setChip}
        dimmed={!filter.enabled}
        expanded={isOpen}
        onClick={() => onOpen(!isOpen)}
        removeHint="Remove filter"
        onRemove={onRemove}
      >
        <b className="font-semibold">{label}:</b> {summarizeFilter(filter)}
      </Pill>
      {isOpen && chip && (
        <PopoverPanel
          label={`Filter: ${label}`}
          anchor={chip}
          className="w-80 p-3"
          onClose={() => onOpen(false)}
        >
          {children}
        </PopoverPanel>
      )}
    </>
  )
}

/** The insight's filters. Every change counts at once. */
export const FilterBar = ({ filters }: { filters: InsightFilter[] }) => {
  const fields = useInsightsStore((state) => state.classifiedFields)
  const rows = useInsightsStore((state) => state.dataset?.rows) ?? []
  const { addFilter, updateFilter, removeFilter } = useInsightsStore.getState()
  const addButton = useRef<HTMLButtonElement>(null)
  const [editedId, setEditedId] = useState<string>()
  const [isOver, setIsOver] = useState(false)

  /** A range that nobody gave an end goes with its editor. */
  const edit = (id?: string) => {
    // Looks at the filter being left, not the one being opened. A filter just added has no ends
    // yet either, but it is not removed, because editedId still holds the previous id at this
    // point.
    const left = filters.find((filter) => filter.id === editedId)
    if (left && hasNoEnds(left)) remove(left.id)
    setEditedId(id)
  }
  const remove = (id: string) => {
    // Focus moves first: the chip or editor that holds it is about to disappear, and keyboard
    // users would be thrown back to the start of the page.
    addButton.current?.focus()
    removeFilter(id)
  }
  const handleCreateFilterForField = ({ field: name, dateBucket }: PickedField) => {
    const field = findField(fields, name)
    // A dropped name that the current dataset doesn't have is ignored.
    if (!field) return
    const filter = createFilter(field, dateBucket)
    addFilter(filter)
    edit(filter.id)
  }
  const hover = (event: DragEvent) => {
    // Other drags are left alone, so the bar doesn't light up for them.
    if (!isFieldDrag(event)) return
    // Cancelling dragenter and dragover is what makes the bar a drop target; otherwise the browser
    // fires no drop event.
    event.preventDefault()
    // Has to fit the copy effect that dragField allows, or the browser refuses the drop.
    event.dataTransfer.dropEffect = 'copy'
    setIsOver(true)
  }
  const drop = (event: DragEvent) => {
    // Comes before the checks, so the highlight goes even when the drop holds no usable field.
    setIsOver(false)
    const picked = readDroppedField(event)
    if (!picked) return
    event.preventDefault()
    handleCreateFilterForField(picked)
  }
  return (
    <section
      aria-label="Filters"
      onDragEnter={hover}
      onDragOver={hover}
      onDragLeave={(event) => isLeaving(event) && setIsOver(false)}
      onDrop={drop}
      className={cx(
        'flex shrink-0 flex-wrap items-center gap-1.5 border-b px-3 py-1.5 transition-colors',
        isOver ? 'border-warm bg-warm-soft' : 'border-line',
      )}
    >
      <span className="flex items-center gap-1.5 pr-0.5 font-medium text-muted text-xs">
        <Funnel className="size-3" />
        Filters:
      </span>
      {filters.map((filter) => (
        <FilterChip
          key={filter.id}
          filter={filter}
          onOpen={(isOpen) => edit(isOpen ? filter.id : undefined)}
          onRemove={() => remove(filter.id)}
        >
          {filter.id === editedId && (
            <FilterEditor
              filter={filter}
              field={findField(fields, filter.field)}
              rows={rows}
              onChange={(patch) => updateFilter(filter.id, patch)}
              onClose={() => edit()}
            />
          )}
        </FilterChip>
      ))}
      <FieldPicker
        title="Choose Field to Filter"
        fields={fields}
        onPick={handleCreateFilterForField}
        trigger={
          <Button
            ref={addButton}
            pill
            variant="dashed"
            size="small"
            icon={Plus}
            disabled={fields.length === 0}
          >
            Filter
          </Button>
        }
      />
    </section>
  )
}
