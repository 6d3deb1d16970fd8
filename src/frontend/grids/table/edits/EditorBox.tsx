import type { ClipboardEvent, ComponentProps } from 'react'
import { cx } from '@/frontend/ui/cx'

/** The cell that an editor lies on, and where the screen ends below and to the right of it. */
export interface EditorPlace {
  top: number
  left: number
  width: number
  height: number
  bottom: number
  right: number
}

/** Room for a few words beside the buttons. */
const LEAST_WIDTH = 190

/** A text of more lines scrolls. */
const MOST_HEIGHT = 104

interface EditorBoxProps extends ComponentProps<'fieldset'> {
  place: EditorPlace
  isFailed?: boolean
}

/**
 * Covers a cell. Over a narrow one it reaches out to the right, or at the edge of the screen to the left. With the
 * lines of its text it grows downwards, or where the screen ends upwards.
 */
export const EditorBox = ({ place, isFailed, ...rest }: EditorBoxProps) => {
  const width = Math.max(place.width, LEAST_WIDTH)
  const left = Math.max(place.left + place.width - width, Math.min(place.left, place.right - width))
  const minHeight = place.height - 1
  const isAtBottom = place.top + MOST_HEIGHT > place.bottom
  const vertical = isAtBottom ? { top: place.top + minHeight, translate: '0 -100%' } : { top: place.top }
  return (
    <fieldset
      style={{ ...vertical, left, width, minHeight }}
      className={cx(
        'absolute z-1 flex min-w-0 items-start gap-1 bg-surface pr-1.5 pl-3 text-sm shadow-card outline-2 -outline-offset-2',
        isFailed ? 'outline-rose-fg' : 'outline-accent',
      )}
      {...rest}
    />
  )
}

export const NULL_SHORTCUT = 'CmdOrCtrl+Shift+Backspace'

/** Spreadsheets end a copied cell with a line break, which isn't part of its text. */
const pasteCellText = (event: ClipboardEvent) => {
  const [, cellText] = /^(.+)\r?\n$/.exec(event.clipboardData.getData('text/plain')) ?? []
  if (cellText === undefined) return
  event.preventDefault()
  document.execCommand('insertText', false, cellText)
}

/** A field of one line would drop the line breaks of the text. */
export const EditorField = (props: ComponentProps<'textarea'>) => (
  <textarea
    rows={1}
    spellCheck={false}
    onPaste={pasteCellText}
    style={{ maxHeight: MOST_HEIGHT }}
    className="field-sizing-content min-w-0 flex-1 resize-none bg-transparent py-2.25 leading-4.25 outline-none"
    {...props}
  />
)

/** A value to choose. A press leaves the focus where it is. */
export const EditorButton = ({ className, ...rest }: ComponentProps<'button'>) => (
  <button
    type="button"
    onMouseDown={(event) => event.preventDefault()}
    className={cx(
      'mt-1.75 h-5.25 shrink-0 rounded-sm bg-track px-1.5 font-medium font-mono text-secondary text-xs outline-offset-0 transition-colors',
      'hover:bg-pick aria-pressed:bg-accent aria-pressed:text-accent-fg',
      className,
    )}
    {...rest}
  />
)
