import { type KeyboardEvent, useId, useState } from 'react'
import { clamp } from '@/shared/clamp'

export interface MarkListProps {
  label: string
  /** In the order of the chart's data. */
  names: readonly string[]
  /** For whoever can't see the picture: "Tea: Sales 1,200". */
  describe: (name: string) => string
  /** Shows the mark as the pointer would, or none. */
  onPoint: (at: number | undefined) => void
  onPress: (name: string) => void
}

/** The way to a chart's marks by keyboard: they are drawn on a canvas, where nothing has the focus. */
export const MarkList = ({ label, names, describe, onPoint, onPress }: MarkListProps) => {
  const id = useId()
  /** By name: other rows may come while it has the focus, and change the order. */
  const [reachedName, setReachedName] = useState('')
  const [isFocused, setIsFocused] = useState(false)
  const last = names.length - 1
  const at = Math.max(0, names.indexOf(reachedName))
  const name = names[at]
  const onKeyDown = (event: KeyboardEvent) => {
    const places: Record<string, number> = {
      ArrowLeft: at - 1,
      ArrowUp: at - 1,
      ArrowRight: at + 1,
      ArrowDown: at + 1,
      Home: 0,
      End: last,
    }
    const next = places[event.key]
    if (next !== undefined) {
      const reached = clamp(next, 0, last)
      setReachedName(names[reached] ?? '')
      onPoint(reached)
    } else if (name !== undefined && (event.key === 'Enter' || event.key === ' ')) onPress(name)
    else return
    event.preventDefault()
  }
  return (
    <div
      role="listbox"
      aria-label={label}
      aria-activedescendant={isFocused ? id : undefined}
      tabIndex={0}
      className="pointer-events-none absolute inset-0 rounded-md -outline-offset-2"
      onFocus={() => {
        setIsFocused(true)
        onPoint(at)
      }}
      onBlur={() => {
        setIsFocused(false)
        onPoint(undefined)
      }}
      onKeyDown={onKeyDown}
    >
      {isFocused && name !== undefined && (
        <span
          id={id}
          role="option"
          aria-selected
          aria-posinset={at + 1}
          aria-setsize={names.length}
          tabIndex={-1}
          className="sr-only"
        >
          {describe(name)}
        </span>
      )}
    </div>
  )
}
