/*
 * Draws the list state that `useOptionList` provides and reports hovering and clicks back to it
 * through `list.point` and `list.pick`. The focus never enters the list, so the highlighted row
 * comes from `list.active` and not from the browser's focus. `Floating` places the list at its
 * anchor and calls `list.close` when it is dismissed.
 */
import { Check } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { Floating } from './Floating'
import type { SelectOption } from './selectOption'
import { optionId, type useOptionList } from './useOptionList'

interface RowProps<Value extends string> {
  id: string
  option: SelectOption<Value>
  /**
   * Shows the check mark. It is independent of `active`, which gives the background: moving
   * through the list changes the active row and leaves the selected one alone.
   */
  selected: boolean
  active: boolean
  /**
   * Allows the row to scroll itself into view when it becomes active.
   */
  follow: boolean
  onHover: () => void
  onPick: () => void
}

const OptionRow = <Value extends string>({
  id,
  option: { label, icon: Icon, description, hint, preview, disabled },
  selected,
  active,
  follow,
  onHover,
  onPick,
}: RowProps<Value>) => {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // `nearest` scrolls no further than needed, and not at all when the row is already in full
    // view.
    if (active && follow) ref.current?.scrollIntoView({ block: 'nearest' })
  }, [active, follow])
  // A disabled row gets neither handler, so the pointer can't make it active or pick it. The
  // active row drops its move handler too, so moving about within it does not report the same
  // option again and again.
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the field, which names the active option
    // biome-ignore lint/a11y/useKeyWithClickEvents: the field's keys pick it
    <div
      ref={ref}
      id={id}
      role="option"
      title={hint}
      aria-selected={selected}
      aria-disabled={disabled}
      className={cx(
        'flex scroll-my-1 items-start gap-2 rounded-md px-2 py-0.75',
        active && 'bg-pick',
        disabled && 'opacity-45',
      )}
      onPointerMove={disabled || active ? undefined : onHover}
      onClick={disabled ? undefined : onPick}
    >
      {Icon && (
        <span className="grid h-5 w-4 place-items-center opacity-75">
          <Icon />
        </span>
      )}
      <span className="min-w-0 flex-1">
        <TruncateMiddle>{label}</TruncateMiddle>
        {description && <span className="block pb-0.5 text-muted text-sm">{description}</span>}
      </span>
      {preview && <span className="flex h-5 items-center">{preview}</span>}
      <span className="grid h-5 w-4 place-items-center text-accent">{selected && <Check />}</span>
    </div>
  )
}

interface OptionListProps<Value extends string> {
  /** From `useOptionList`. */
  list: NonNullable<ReturnType<typeof useOptionList<Value>>['list']>
  label: string | undefined
  /** The value that is chosen, if any. */
  value: Value | undefined
}

export const OptionList = <Value extends string>({ list, label, value }: OptionListProps<Value>) => {
  // Shared by grouped and ungrouped options. The element id is built from the list's id and the
  // option's value, so a value must occur only once in the whole list, across groups as well.
  const row = (option: SelectOption<Value>) => (
    <OptionRow
      key={option.value}
      id={optionId(list.id, option.value)}
      option={option}
      selected={option.value === value}
      active={option.value === list.active}
      follow={list.follow}
      onHover={() => list.point(option)}
      onPick={() => list.pick(option)}
    />
  )
  // `keepFocus` stops `Floating` from moving the focus when it appears, which would take the keys
  // away from the field. The `group` prefix in the keys below keeps a group labelled `red` apart
  // from an ungrouped option with the value `red`. The text for no match depends on the top level
  // alone: a group without options still counts as an entry.
  return (
    <Floating
      id={list.id}
      role="listbox"
      aria-label={label}
      anchor={list.anchor}
      matchWidth
      keepFocus
      maxHeight={340}
      className="max-w-96 p-1"
      onDismiss={list.close}
      // The press leaves the focus in the field.
      onMouseDown={(event) => event.preventDefault()}
      // A click inside a label must not press the label's control.
      onClick={(event) => {
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      {list.options.map((entry) =>
        'options' in entry ? (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset groups controls, not options
          <div
            key={`group ${entry.label}`}
            role="group"
            aria-label={entry.label}
            className="-mx-1 border-line px-1 not-first:mt-1 not-first:border-t not-first:pt-1"
          >
            <div aria-hidden="true" className="px-2 pt-1.5 pb-1 font-semibold text-muted text-xs">
              {entry.label}
            </div>
            {entry.options.map(row)}
          </div>
        ) : (
          row(entry)
        ),
      )}
      {list.options.length === 0 && <div className="px-2 py-0.75 text-muted">No match</div>}
    </Floating>
  )
}
