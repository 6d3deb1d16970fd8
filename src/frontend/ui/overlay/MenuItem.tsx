/*
 * Draws one row of a menu as a button whose role, ARIA state and trailing mark follow from the
 * kind of its entry. It holds no state and does not act on a choice itself: `MenuList` passes the
 * handlers, `aria-expanded` and the autofocus mark through `rest`.
 */
import { Check, ChevronRight } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cx } from '@/frontend/ui/cx'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { MenuRow } from './menuEntry'
import { Tooltip } from './Tooltip'

/**
 * An entry without a `kind` is a plain action and is looked up as `action`.
 */
const roles = { action: 'menuitem', menu: 'menuitem', radio: 'menuitemradio' }

interface MenuItemProps extends ComponentProps<'button'> {
  entry: MenuRow
  /** Keeps the room of an icon, so that all labels of the menu begin on one line. */
  indented: boolean
}

/**
 * `rest` is spread after the button's own attributes, so a caller's attribute of the same name
 * replaces the one set here.
 */
export const MenuItem = ({ entry, indented, ...rest }: MenuItemProps) => {
  const { icon: Icon, label, description, shortcut, tag, disabled } = entry
  const marked = entry.kind === 'radio' && entry.checked
  // A disabled row is marked with `aria-disabled` instead of `disabled`, so it can still take the
  // focus and show its tooltip. Clicks therefore still arrive, and the click handler has to refuse
  // them, as `choose` in `MenuList` does.
  const item = (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role is one that can be checked whenever this is set
    <button
      type="button"
      role={roles[entry.kind ?? 'action']}
      tabIndex={-1}
      aria-disabled={disabled ? true : undefined}
      aria-checked={entry.kind === 'radio' ? entry.checked : undefined}
      aria-haspopup={entry.kind === 'menu' ? 'menu' : undefined}
      className={cx(
        'flex w-full items-center gap-2 rounded-md px-2 text-left outline-none',
        description ? 'py-1' : 'h-6.5',
        entry.kind === undefined && entry.danger
          ? 'text-rose-fg focus:bg-rose'
          : 'focus:bg-pick aria-expanded:bg-pick',
        disabled && 'opacity-45',
      )}
      {...rest}
    >
      {indented && (
        <span className={cx('grid size-4 place-items-center', !marked && 'opacity-75')}>
          {Icon && <Icon />}
        </span>
      )}
      <span className="min-w-0 flex-1">
        <TruncateMiddle>{label}</TruncateMiddle>
        {description && <Truncate className="text-muted text-sm">{description}</Truncate>}
      </span>
      {tag && <span className="pl-6 text-muted text-xs">{tag}</span>}
      {shortcut && <span className="pl-6 text-muted text-xs tabular-nums">{shortcutText(shortcut)}</span>}
      {marked && <Check />}
      {entry.kind === 'menu' && <ChevronRight className="-mr-1 text-muted" />}
    </button>
  )
  // `disabled` may be a string, which is then the text of the tooltip. With a plain `true` the row
  // is dimmed without one.
  return typeof disabled === 'string' ? (
    <Tooltip text={disabled} side="right">
      {item}
    </Tooltip>
  ) : (
    item
  )
}
