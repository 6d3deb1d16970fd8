/*
 * Draws one field of the pane as a draggable row, with buttons to place it, to open its menu and,
 * for a parseable date, to unfold its parts. Field and part rows share Handle, which writes the
 * drag data and also places the field without a drag. Whether the row is unfolded or its menu open
 * is decided by the parent: the row only reports the wish through onUnfold and onMenuOpen and is
 * drawn again with new props.
 */
import { Calendar, ChevronRight, Plus, Settings2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { handleAutoPlaceField } from '@/frontend/insights/studio/shelves/shelfActions'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { IconTile } from '@/frontend/ui/IconTile'
import { PopoverPanel } from '@/frontend/ui/overlay/Popover'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { FieldKind } from '@/shared/insights/fieldOverride'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import {
  DATE_BUCKET_LABELS,
  DATE_HIERARCHY_PARTS,
  type DatePart,
  hasParseableDates,
  nameWithBucket,
} from './dateParts'
import { FieldMenu } from './FieldMenu'
import { dragField } from './fieldDrag'
import { getFieldLook } from './fieldLooks'

/**
 * The group class here is what ON_HOVER reacts to, so buttons that use ON_HOVER have to sit inside
 * an element with ROW.
 */
const ROW = 'group relative flex items-center rounded-md pr-0.5 transition-colors'
/**
 * Buttons with this class are not displayed, and so can't take the focus, until the row is hovered
 * or something in it has the focus. FieldRow swaps it for a fixed inline-grid while the menu is
 * open, or the button would vanish as soon as the pointer moved into the menu.
 */
const ON_HOVER = 'hidden group-focus-within:inline-grid group-hover:inline-grid'

/**
 * The colour of the bar at the left edge of a field in use. The class names are spelled out in
 * full because Tailwind finds them by scanning the source text; names put together at run time
 * would get no styles.
 */
const MARKS: Record<FieldKind, string> = {
  geo: 'before:bg-accent',
  measure: 'before:bg-mint-fg',
  date: 'before:bg-amber-fg',
  dimension: 'before:bg-sky-fg',
}

/**
 * Handle tells clicks apart by their detail count. A double click arrives as detail 1 and then 2,
 * and only the second places the field, so it is placed once. A click made with the keyboard has
 * detail 0 and places at once, while a single mouse click does nothing.
 */
interface HandleProps {
  field: ClassifiedField
  /**
   * Absent for the whole field. When set, it travels as dateBucket in the drag data, is added to
   * the spoken label and puts the button on roving level 1 instead of 0.
   */
  part?: DatePart
  title: string
  /** For a date: the arrow keys unfold its parts. */
  onUnfold?: (isOpen: boolean) => void
  children: ReactNode
}

/** What is dragged. A double click or Enter places it without a drag. */
const Handle = ({ field, part, title, onUnfold, children }: HandleProps) => (
  <button
    type="button"
    draggable
    title={title}
    aria-label={nameWithBucket(field.name, part)}
    data-roving={part ? 1 : 0}
    onDragStart={(event) => dragField(event, { field: field.name, dateBucket: part })}
    onClick={({ detail }) => (detail === 0 || detail === 2) && handleAutoPlaceField(field, part)}
    onKeyDown={(event) => {
      // Other keys, and fields without parts, keep their normal behaviour. For the two arrows the
      // default is stopped, so that the list doesn't also scroll sideways.
      if (!onUnfold || (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft')) return
      event.preventDefault()
      onUnfold(event.key === 'ArrowRight')
    }}
    className="flex h-full min-w-0 flex-1 cursor-grab items-center gap-2 rounded-md px-1.5 text-left -outline-offset-2 active:cursor-grabbing"
  >
    {children}
  </button>
)

const PartRow = ({ field, part }: { field: ClassifiedField; part: DatePart }) => {
  const name = nameWithBucket(field.name, part)
  return (
    <li className={cx(ROW, 'h-6 text-secondary text-sm hover:bg-hover hover:text-strong')}>
      <Handle field={field} part={part} title={`${name} · Drag to X-Axis, Color, Pivot, or Filters`}>
        <Calendar className="size-3 text-sky-fg" />
        {DATE_BUCKET_LABELS[part]}
      </Handle>
      <span className={ON_HOVER}>
        <IconButton
          icon={Plus}
          size="small"
          tabIndex={-1}
          label={`Add ${name} to shelf`}
          onClick={() => handleAutoPlaceField(field, part)}
        />
      </span>
    </li>
  )
}

interface FieldRowProps {
  field: ClassifiedField
  /**
   * This state can't live in the row, because FieldList removes rows that scroll out of sight and
   * a local state would be lost with them.
   */
  isInUse: boolean
  isUnfolded: boolean
  onUnfold: (isOpen: boolean) => void
  isMenuOpen: boolean
  onMenuOpen: (isOpen: boolean) => void
}

export const FieldRow = ({ field, isInUse, isUnfolded, onUnfold, isMenuOpen, onMenuOpen }: FieldRowProps) => {
  // Held as state and not as a ref, so that setting the element causes another render. A row that
  // mounts with its menu already open has no anchor in its first render and shows the panel in the
  // next.
  const [row, setRow] = useState<Element | null>(null)
  const { name, dataType, kind } = field
  // One test decides over the arrow keys, the chevron and the list of parts. A date field without
  // a known minimum date gets none of them.
  const hasParts = hasParseableDates(field)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a second way to the menu of the row's own button
    <div
      className="px-1"
      onContextMenu={(event) => {
        // Replaces the browser's own context menu with the field menu; a second right click closes
        // it again.
        event.preventDefault()
        onMenuOpen(!isMenuOpen)
      }}
    >
      <div
        ref={setRow}
        className={cx(
          ROW,
          'h-7',
          isInUse
            ? cx(
                'bg-surface font-medium shadow-low before:absolute before:inset-y-1.5 before:left-0 before:w-0.5 before:rounded-full',
                MARKS[kind],
              )
            : 'text-secondary hover:bg-hover hover:text-strong',
        )}
      >
        <Handle
          field={field}
          title={`${name}${dataType && ` (${dataType})`} · Drag to shelf or double-click to place`}
          onUnfold={hasParts ? onUnfold : undefined}
        >
          <IconTile size="small" {...getFieldLook(field)} />
          <TruncateMiddle>{name}</TruncateMiddle>
        </Handle>
        <span className={cx('shrink-0 grid-flow-col', isMenuOpen ? 'inline-grid' : ON_HOVER)}>
          <IconButton
            icon={Plus}
            size="small"
            tabIndex={-1}
            label="Add to shelf"
            data-once
            onClick={() => handleAutoPlaceField(field)}
          />
          <IconButton
            icon={Settings2}
            size="small"
            label="Change field type or geographic role"
            aria-haspopup="dialog"
            aria-expanded={isMenuOpen}
            onClick={() => onMenuOpen(!isMenuOpen)}
          />
        </span>
        {hasParts && (
          <IconButton
            icon={ChevronRight}
            size="small"
            tabIndex={-1}
            label={`${isUnfolded ? 'Hide' : 'Show'} Year / Quarter / Month / Week / Day`}
            className={cx('[&>svg]:transition-transform', isUnfolded && '[&>svg]:rotate-90')}
            onClick={() => onUnfold(!isUnfolded)}
          />
        )}
      </div>
      {hasParts && isUnfolded && (
        <ul className="my-0.5 ml-3.75 border-hairline border-l pl-1">
          {DATE_HIERARCHY_PARTS.map((part) => (
            <PartRow key={part} field={field} part={part} />
          ))}
        </ul>
      )}
      {isMenuOpen && row && (
        <PopoverPanel
          label={`Field ${name}`}
          anchor={row}
          side="right"
          className="w-60 px-3 pt-3 pb-1.5"
          onClose={() => onMenuOpen(false)}
        >
          <FieldMenu field={field} onClose={() => onMenuOpen(false)} />
        </PopoverPanel>
      )}
    </div>
  )
}
