/*
 * The menu of one pill on a shelf, where its label, aggregation, format, date granularity and
 * position are changed. Edits go through `changeShelves`, which hands the current context to
 * `updatePill` or `movePill`; the menu itself keeps no copy of the item. Typing a label leaves the
 * menu open, while choosing an option or moving the pill closes it.
 */
import { ArrowLeft, ArrowRight, Trash2 } from 'lucide-react'
import { ChoiceButtons } from '@/frontend/insights/studio/ChoiceButtons'
import { DATE_BUCKET_LABELS, DATE_HIERARCHY_PARTS } from '@/frontend/insights/studio/fields/dateParts'
import { NUMBER_FORMATS } from '@/frontend/insights/style/EncodingRows'
import type { Choices } from '@/frontend/insights/style/StyleRows'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { TextField } from '@/frontend/ui/TextField'
import { AGGREGATIONS, type Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { renameItem } from '@/shared/insights/recognition/countRows'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { changeShelves } from './shelfActions'
import { type DropTarget, movePill, updatePill } from './shelfGestures'
import type { ShelfDefinition } from './shelfLayouts'

/**
 * Shortens one label for the narrow buttons; the stored value remains COUNT_DISTINCT.
 */
const AGG_OPTIONS: Choices<Aggregation> = AGGREGATIONS.map((aggregation) => [
  aggregation,
  aggregation === 'COUNT_DISTINCT' ? 'COUNTD' : aggregation,
])

/**
 * The parts of the hierarchy come first, followed by the raw value and the two ISO forms.
 */
const DATE_BUCKET_OPTIONS: Choices<DateBucket> = (
  [...DATE_HIERARCHY_PARTS, 'raw', 'iso_month', 'iso_day'] as const
).map((bucket) => [bucket, DATE_BUCKET_LABELS[bucket]])

const FORMAT_OPTIONS = NUMBER_FORMATS.map(
  ([style, label]) => [style, style === 'number' ? 'Number' : label] as const,
)

/** Some settings store only a column's name, so they can't hold a label. */
export const takesLabel = ({ id }: ShelfDefinition): boolean =>
  !id.startsWith('geo') && !id.startsWith('scorecard')

interface PillMenuProps {
  item: ShelfItem
  /**
   * Counts from 0, within `shelf`.
   */
  index: number
  itemCount: number
  isDated: boolean
  shelf: ShelfDefinition
  /**
   * Must contain the same object as `shelf`, since the current shelf is left out of the "Move to"
   * entries by identity. A copy would be offered as a target.
   */
  shelves: ShelfDefinition[]
  /**
   * The Remove button calls this alone, so closing the menu is up to the caller.
   */
  onRemove: () => void
  onClose: () => void
}

export const PillMenu = ({
  item,
  index,
  itemCount,
  isDated,
  shelf,
  shelves,
  onRemove,
  onClose,
}: PillMenuProps) => {
  // The pill is addressed by shelf and position, not by an id, so the address holds only as long
  // as the pill stays where it is.
  const place = { sourceShelf: shelf.id, sourceIndex: index }
  // Takes just the changed settings, and doesn't close the menu, so that a label can be typed
  // letter by letter.
  const update = (change: Partial<ShelfItem>) =>
    changeShelves((context) => updatePill(place, change, context))
  const choose = (change: Partial<ShelfItem>) => {
    onClose()
    update(change)
  }
  // A position counts the gaps between pills while this one is still in the list. For index 1 of 3
  // pills, Before passes 0 and After passes 3, because gap 2 lies right behind the pill itself and
  // would move nothing. "Move to" passes no position and leaves the place to `movePill`.
  const move = (target: DropTarget) => {
    onClose()
    changeShelves((context) => movePill(place, target, context))
  }
  // Which parts appear depends on the shelf: measures get an aggregation and a format, other
  // shelves a granularity if the field is dated, and the arrows need a shelf with `maxItems` and
  // more than one pill. SUM, auto and raw are only shown as the current choice when nothing is
  // set; they aren't stored until picked. Clearing the label stores undefined, not an empty text,
  // and a new number style keeps the item's other format settings.
  return (
    <>
      {takesLabel(shelf) && (
        <div className="grid pb-1.5">
          <div className="-mt-1 -mr-1.5 flex h-6 items-center justify-between font-medium text-secondary text-sm">
            Display Label
            {item.alias?.trim() && (
              <Button variant="muted" size="small" onClick={() => update(renameItem(item, undefined))}>
                Reset
              </Button>
            )}
          </div>
          <TextField
            aria-label="Custom display label"
            placeholder={item.field}
            value={item.alias ?? ''}
            onChange={(alias) => update(renameItem(item, alias || undefined))}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return
              // Otherwise Enter would also press the pill, which gets the focus back.
              event.preventDefault()
              // Nothing is left to save at this point, as each keystroke has already updated the
              // pill.
              onClose()
            }}
          />
        </div>
      )}
      {shelf.isMeasureShelf && (
        <>
          <ChoiceButtons
            label="Aggregation"
            choices={AGG_OPTIONS}
            value={item.aggregation ?? 'SUM'}
            onChoose={(aggregation) => choose({ aggregation })}
          />
          <ChoiceButtons
            label="Number Format"
            choices={FORMAT_OPTIONS}
            value={item.format?.style ?? 'auto'}
            onChoose={(style) => choose({ format: { ...item.format, style } })}
          />
        </>
      )}
      {!shelf.isMeasureShelf && isDated && (
        <ChoiceButtons
          label="Date Granularity"
          choices={DATE_BUCKET_OPTIONS}
          value={item.dateBucket ?? 'raw'}
          onChoose={(dateBucket) => choose({ dateBucket })}
        />
      )}
      <div className="mt-1.5 grid grid-cols-2 gap-1 border-line border-t pt-3">
        {shelf.maxItems && itemCount > 1 && (
          <>
            <Button
              size="small"
              icon={ArrowLeft}
              disabled={index === 0}
              onClick={() => move({ shelf, position: index - 1 })}
            >
              Before
            </Button>
            <Button
              size="small"
              icon={ArrowRight}
              disabled={index === itemCount - 1}
              onClick={() => move({ shelf, position: index + 2 })}
            >
              After
            </Button>
          </>
        )}
        <Menu
          trigger={
            <Button menu size="small">
              Move to
            </Button>
          }
          entries={shelves.map(
            (other) => other !== shelf && { label: other.label, onSelect: () => move({ shelf: other }) },
          )}
        />
        <Button size="small" variant="discard" icon={Trash2} onClick={onRemove}>
          Remove
        </Button>
      </div>
    </>
  )
}
