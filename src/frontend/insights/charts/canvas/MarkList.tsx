import { type KeyboardEvent, useId, useState } from 'react'
import { clamp } from '@/shared/clamp'

export interface ChartMark {
  /** As the chart knows it. */
  name: string
  /** For whoever can't see the picture: "Tea: Sales 1,200". */
  text: string
}

export interface MarkListProps {
  label: string
  /** In the order of the chart's data. */
  marks: readonly ChartMark[]
  /** Shows the mark as the pointer would, or none. */
  onPoint: (at: number | undefined) => void
  onPress: (mark: ChartMark) => void
}

/** The way to a chart's marks by keyboard: they are drawn on a canvas, where nothing has the focus. */
export const MarkList = ({ label, marks, onPoint, onPress }: MarkListProps) => {
  const id = useId()
  const [place, setPlace] = useState(0)
  const at = clamp(place, 0, marks.length - 1)
  const mark = marks[at]
  const onKeyDown = (event: KeyboardEvent) => {
    const last = marks.length - 1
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
      setPlace(reached)
      onPoint(reached)
    } else if (mark && (event.key === 'Enter' || event.key === ' ')) onPress(mark)
    else return
    event.preventDefault()
  }
  return (
    <div
      role="listbox"
      aria-label={label}
      aria-activedescendant={mark && id}
      tabIndex={0}
      className="pointer-events-none absolute inset-0 rounded-md"
      onFocus={() => onPoint(at)}
      onBlur={() => onPoint(undefined)}
      onKeyDown={onKeyDown}
    >
      {mark && (
        <span
          id={id}
          role="option"
          aria-selected
          aria-posinset={at + 1}
          aria-setsize={marks.length}
          tabIndex={-1}
          className="sr-only"
        >
          {mark.text}
        </span>
      )}
    </div>
  )
}
