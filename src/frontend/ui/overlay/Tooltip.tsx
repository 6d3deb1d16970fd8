import { cloneElement, type HTMLAttributes, useEffect, useId, useRef, useState } from 'react'
import { Kbd } from '@/frontend/ui/Kbd'
import type { Side } from './place'
import { both, type Trigger } from './trigger'
import { usePlaced } from './usePlaced'

const delay = 500

/** Hides the tooltip in sight: the pointer and the keyboard never show two at once. */
let hideShown = () => {}

/** Ends the pointer's tooltip on any key: a user who types isn't looking at the control. */
let endHover = () => {}
const onAnyKey = () => endHover()

/** Until this time the next tooltip opens at once, because the user is reading along a toolbar. */
let readingUntil = 0

interface BubbleProps {
  id: string
  anchor: Element
  side: Side
  text: string
  shortcut: string | undefined
}

const Bubble = ({ id, anchor, side, text, shortcut }: BubbleProps) => {
  const ref = useRef<HTMLDivElement>(null)
  usePlaced(ref, anchor, { side, align: 'center', gap: 6 })
  return (
    <div
      ref={ref}
      id={id}
      popover="manual"
      role="tooltip"
      className="pointer-events-none inset-auto max-w-72 wrap-anywhere overflow-visible whitespace-normal rounded-md border border-transparent bg-strong px-2 py-1 text-left font-medium text-sm text-surface shadow-float dark:border-hairline dark:bg-shell dark:text-strong transition-opacity starting:opacity-0"
    >
      <span className="flex items-center gap-2">
        {text}
        {shortcut && <Kbd keys={shortcut} />}
      </span>
    </div>
  )
}

interface TooltipProps extends HTMLAttributes<HTMLElement> {
  text: string
  shortcut?: string | undefined
  side?: Side
  children: Trigger
}

/** Says more about a control while the pointer rests on it or the keyboard reaches it. */
export const Tooltip = ({ text, shortcut, side = 'top', children, ...rest }: TooltipProps) => {
  const id = useId()
  const [anchor, setAnchor] = useState<Element | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isHovered = useRef(false)
  useEffect(() => () => clearTimeout(timer.current), [])

  const show = (control: Element) => {
    hideShown()
    hideShown = () => setAnchor(null)
    setAnchor(control)
  }
  const hide = () => {
    clearTimeout(timer.current)
    if (anchor) readingUntil = Date.now() + 300
    setAnchor(null)
  }
  const own = { ...rest, ...children.props }
  return (
    <>
      {cloneElement(children, {
        ...rest,
        // Where the text is the control's name, it has been read out already.
        'aria-describedby': anchor && own['aria-label'] !== text ? id : own['aria-describedby'],
        // Not `onPointerEnter`: that also fires when a control appears under a resting pointer, as in a new
        // dialog.
        onPointerMove: both(own.onPointerMove, ({ currentTarget }) => {
          if (isHovered.current) return
          isHovered.current = true
          clearTimeout(timer.current)
          endHover = () => {
            clearTimeout(timer.current)
            setAnchor(null)
          }
          window.addEventListener('keydown', onAnyKey, true)
          timer.current = setTimeout(() => show(currentTarget), Date.now() < readingUntil ? 0 : delay)
        }),
        onPointerLeave: both(own.onPointerLeave, () => {
          isHovered.current = false
          hide()
        }),
        onPointerDown: both(own.onPointerDown, () => {
          isHovered.current = true
          hide()
        }),
        onKeyDown: both(own.onKeyDown, hide),
        onFocus: both(own.onFocus, ({ currentTarget }) => {
          if (currentTarget.matches(':focus-visible')) show(currentTarget)
        }),
        onBlur: both(own.onBlur, hide),
      })}
      {anchor && <Bubble id={id} anchor={anchor} side={side} text={text} shortcut={shortcut} />}
    </>
  )
}
