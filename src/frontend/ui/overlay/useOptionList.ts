import { type KeyboardEvent, useId, useState } from 'react'
import { flatOptions, type SelectOption, type SelectOptions } from './selectOption'

interface OpenList<Value> {
  anchor: Element
  active: Value | undefined
  /** Scrolls to the active option. Only the arrow keys need this: the pointer is on the option already. */
  follow: boolean
}

const pageLength = 8

/** Keys such as Ctrl+Enter are meant for the view around the field. */
export const isCommand = ({ ctrlKey, metaKey }: KeyboardEvent): boolean => ctrlKey || metaKey

/** The open list of a field: the focus stays in the field, whose keys move through the options. */
export const useOptionList = <Value extends string>(
  options: SelectOptions<Value>,
  pick: (option: SelectOption<Value>) => void,
) => {
  const id = useId()
  const [list, setList] = useState<OpenList<Value> | null>(null)
  const choices = flatOptions(options).filter(({ disabled }) => !disabled)
  const at = choices.findIndex(({ value }) => value === list?.active)
  const active = choices[at]

  const open = (anchor: Element, start: Value | undefined) => setList({ anchor, active: start, follow: true })
  const close = () => setList(null)
  const activate = (option: SelectOption<Value> | undefined, follow: boolean) => {
    if (list && option) setList({ ...list, active: option.value, follow })
  }

  const moves: Record<string, () => number> = {
    ArrowDown: () => (at + 1) % choices.length,
    ArrowUp: () => (at <= 0 ? choices.length : at) - 1,
    PageDown: () => Math.min(at + pageLength, choices.length - 1),
    PageUp: () => Math.max(at - pageLength, 0),
  }

  /** Returns whether the list used the key. */
  const onKey = (event: KeyboardEvent) => {
    if (!list) return false
    const move = moves[event.key]
    if (move) activate(choices[move()], true)
    else if (event.key === 'Escape') close()
    else if (event.key === 'Enter' && active) pick(active)
    else return false
    event.preventDefault()
    event.stopPropagation()
    return true
  }

  return {
    open,
    close,
    activate,
    onKey,
    choices,
    active,
    /** For `OptionList`; null while it is closed. */
    list: list && {
      id,
      options,
      pick,
      anchor: list.anchor,
      active: active?.value,
      follow: list.follow,
      point: (option: SelectOption<Value>) => activate(option, false),
      close,
    },
    fieldProps: {
      role: 'combobox',
      'aria-haspopup': 'listbox',
      'aria-expanded': list !== null,
      'aria-controls': list ? id : undefined,
      'aria-activedescendant': list && active ? optionId(id, active.value) : undefined,
    } as const,
  }
}

export const optionId = (listId: string, value: string) => `${listId}-${encodeURIComponent(value)}`
