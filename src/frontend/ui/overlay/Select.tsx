/*
 * Joins a button, a list of options and type-ahead into a control for one value, which the parent
 * holds. useOptionList keeps the open list and its active option; a key goes to its onKey first,
 * and only what that leaves is handled here. Every choice made in this component goes through
 * pick, which closes the list and reports the value.
 */
import { type KeyboardEvent, useState } from 'react'
import { OptionList } from './OptionList'
import { SelectButton, type SelectLook } from './SelectButton'
import { flatOptions, type SelectOption, type SelectOptions } from './selectOption'
import { createTypeAhead } from './typeAhead'
import { isCommand, useOptionList } from './useOptionList'

interface SelectProps<Value extends string> extends SelectLook {
  /** The accessible name, needed where no Field gives one. */
  label?: string
  options: SelectOptions<Value>
  /** Undefined: nothing is chosen yet. */
  value: Value | undefined
  onChange: (value: Value) => void
}

/** One value out of a list. */
export const Select = <Value extends string>({
  label,
  options,
  value,
  onChange,
  ...look
}: SelectProps<Value>) => {
  // Passed as an initializer, so the type-ahead is created once and lasts across renders.
  const [typeAhead] = useState(createTypeAhead)
  const pick = (option: SelectOption<Value>) => {
    control.close()
    // Picking the value that is already chosen only closes the list.
    if (option.value !== value) onChange(option.value)
  }
  const control = useOptionList(options, pick)
  const { list, choices, active } = control
  const chosen = flatOptions(options).find((option) => option.value === value)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (control.onKey(event) || isCommand(event)) return
    // Named keys such as "Enter" are longer than one character. A space counts as typed, but gets
    // to the type-ahead only while the list is open with no active option.
    const typed = event.key.length === 1 && !event.altKey
    // Tab keeps its default action, so the focus still moves on after the pick.
    if (list && event.key === 'Tab' && active) pick(active)
    else if (list && (event.key === 'Home' || event.key === 'End')) {
      event.preventDefault()
      control.activate(choices.at(event.key === 'Home' ? 0 : -1), true)
    } else if (event.key === ' ' && list && active) {
      event.preventDefault()
      pick(active)
    } else if (!list && ['ArrowDown', 'ArrowUp', 'Enter', ' '].includes(event.key)) {
      event.preventDefault()
      // Handlers further up don't see the key, so an Enter that opens the list does nothing else
      // there.
      event.stopPropagation()
      control.open(event.currentTarget, value ?? choices[0]?.value)
    } else if (typed) {
      // This is -1 when nothing is active or chosen.
      const current = choices.findIndex((option) => option.value === (list ? active?.value : value))
      const labels = choices.map((option) => option.label)
      // With the list closed, a match is picked at once without opening it.
      const found = choices[typeAhead(event, labels, current)]
      if (list) control.activate(found, true)
      else if (found) pick(found)
    }
  }

  return (
    <>
      <SelectButton
        {...look}
        icon={chosen?.icon}
        text={chosen?.label}
        preview={chosen?.preview}
        aria-label={label}
        {...control.fieldProps}
        onClick={(event) => (list ? control.close() : control.open(event.currentTarget, value))}
        onKeyDown={onKeyDown}
        onBlur={control.close}
      />
      {list && <OptionList list={list} label={label} value={value} />}
    </>
  )
}
