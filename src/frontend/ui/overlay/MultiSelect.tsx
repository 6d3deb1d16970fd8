/*
 * Joins a `SelectButton` to the option list state of `useOptionList`, with `toggle` as what
 * happens to a picked option. The chosen values belong to the caller: each toggle hands a complete
 * new array to `onChange` and keeps nothing here.
 */
import type { KeyboardEvent } from 'react'
import { OptionList } from './OptionList'
import { SelectButton, type SelectLook } from './SelectButton'
import { flatOptions, type SelectOption, type SelectOptions } from './selectOption'
import { isCommand, useOptionList } from './useOptionList'

interface MultiSelectProps<Value extends string> extends SelectLook {
  /** The accessible name, needed where no Field gives one. */
  label?: string
  options: SelectOptions<Value>
  values: readonly Value[]
  onChange: (values: Value[]) => void
}

/** Several values out of a list, which stays open while they are chosen. */
export const MultiSelect = <Value extends string>({
  label,
  options,
  values,
  onChange,
  ...look
}: MultiSelectProps<Value>) => {
  const all = flatOptions(options)
  const toggle = ({ value: toggled }: SelectOption<Value>) => {
    // Flips the toggled value and keeps the others as they were. With options a, b, c and values
    // [c, a], toggling b gives [a, b, c] and toggling a gives [c]. The result follows the order of
    // the options, and values that are not among them are dropped.
    const kept = (value: Value) => (value === toggled) !== values.includes(value)
    onChange(all.map(({ value }) => value).filter(kept))
  }
  const control = useOptionList(options, toggle)
  const { list, choices, active } = control
  const chosen = all.filter(({ value }) => values.includes(value)).map((option) => option.label)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // The shared list keys come first. Only what they leave over opens the list or toggles the
    // active option.
    if (control.onKey(event) || isCommand(event)) return
    if (!['ArrowDown', 'ArrowUp', 'Enter', ' '].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
    // The keyboard starts on the first choice, while a click opens the list with no option named.
    if (!list) control.open(event.currentTarget, choices[0]?.value)
    else if (active) toggle(active)
  }

  return (
    <>
      <SelectButton
        {...look}
        text={chosen.length > 0 ? chosen.join(', ') : undefined}
        aria-label={label}
        {...control.fieldProps}
        onClick={(event) => (list ? control.close() : control.open(event.currentTarget, undefined))}
        onKeyDown={onKeyDown}
        onBlur={control.close}
      />
      {list && <OptionList list={list} label={label} isSelected={(own) => values.includes(own)} multiple />}
    </>
  )
}
