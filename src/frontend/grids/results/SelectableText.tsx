import { useEffectEvent, useLayoutEffect, useRef } from 'react'

interface SelectableTextProps {
  text: string
  /** Escape, or the focus goes elsewhere. */
  onEnd: () => void
  /** Gives the focus back to the grid. */
  onLeave: () => void
}

/** The whole text of a cell in its place, for picking a part of it. */
export const SelectableText = ({ text, onEnd, onLeave }: SelectableTextProps) => {
  const box = useRef<HTMLTextAreaElement>(null)
  const leave = useEffectEvent(onLeave)
  useLayoutEffect(() => {
    const element = box.current
    element?.focus({ preventScroll: true })
    element?.select()
    // Escape, or the cell was scrolled away: the keys go on working.
    return () => {
      if (element === document.activeElement) leave()
    }
  }, [])
  return (
    <textarea
      ref={box}
      readOnly
      rows={1}
      aria-label="Cell value"
      value={text}
      onBlur={onEnd}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        event.stopPropagation()
        onEnd()
      }}
      onClick={(event) => event.stopPropagation()}
      onDoubleClick={(event) => event.stopPropagation()}
      className="absolute inset-0 select-text resize-none overflow-hidden whitespace-pre bg-surface pl-3 text-left not-italic outline-2 outline-accent -outline-offset-2"
    />
  )
}
