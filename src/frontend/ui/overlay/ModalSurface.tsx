import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { focusFirst } from './focusFirst'
import type { SheetProps } from './Sheet'
import { surface } from './surface'
import { layerEvents, useLayer } from './useLayer'

interface ModalSurfaceProps extends Pick<SheetProps, 'submit' | 'busy' | 'description' | 'onClose'> {
  /** Its heading is `${id}-title`, its description `${id}-description`. */
  id: string
  role?: 'dialog' | 'alertdialog'
  /** For a question that must not be waved away by habit. */
  staysOnEscape?: boolean
  /** For a dialog whose closing decides something. */
  staysOnBackdrop?: boolean
  className: string
  children: ReactNode
}

/** Fields for searching: text typed there may be lost. */
const NOTHING_TO_LOSE = '[role=searchbox], [data-search]'

const askToStay = (event: BeforeUnloadEvent) => event.preventDefault()

const submits = (event: KeyboardEvent<HTMLElement>) =>
  event.key === 'Enter' &&
  !event.defaultPrevented &&
  !event.nativeEvent.isComposing &&
  // A search field has its own use for Enter, and a text of several lines takes it with Ctrl.
  (event.ctrlKey ||
    event.metaKey ||
    (event.target instanceof Element && event.target.matches('input:not([role=searchbox])')))

/** A `<dialog>` that shuts off the window behind it and belongs to the layer stack. */
export const ModalSurface = ({
  id,
  role = 'dialog',
  submit,
  busy = false,
  description,
  staysOnEscape = false,
  staysOnBackdrop = false,
  onClose,
  className,
  children,
}: ModalSurfaceProps) => {
  const ref = useRef<HTMLDialogElement>(null)
  const [typedIn, setTypedIn] = useState(false)
  const close = () => {
    if (!busy) onClose()
    return !busy
  }
  useLayer(ref, {
    kind: 'modal',
    dismiss: (cause) => !(staysOnEscape && cause === 'escape') && close(),
    show: (element) => {
      if (element instanceof HTMLDialogElement && !element.open) element.showModal()
      focusFirst(element)
    },
  })
  useEffect(() => {
    if (!typedIn) return
    window.addEventListener('beforeunload', askToStay)
    return () => window.removeEventListener('beforeunload', askToStay)
  }, [typedIn])
  return (
    <dialog
      ref={ref}
      role={role}
      tabIndex={-1}
      aria-labelledby={`${id}-title`}
      aria-describedby={description ? `${id}-description` : undefined}
      aria-busy={busy}
      className={cx(
        surface,
        // The browser lets all text of a modal dialog be selected. Here, as in the window, each text decides for itself.
        'select-none',
        'flex-col overflow-hidden transition-[opacity,scale,translate] open:flex duration-160 starting:open:opacity-0',
        'backdrop:bg-scrim/60 backdrop:transition-opacity starting:open:backdrop:opacity-0',
        className,
      )}
      {...layerEvents}
      onKeyDown={(event) => {
        if (submit && !submit.disabled && !submit.busy && !busy && submits(event)) {
          event.preventDefault()
          submit.run()
        }
        layerEvents.onKeyDown?.(event)
      }}
      onInput={({ target }) => {
        if (!(target instanceof Element && target.matches(NOTHING_TO_LOSE))) setTypedIn(true)
      }}
      onMouseDown={(event) => {
        event.stopPropagation()
        // A press on the backdrop has the dialog itself as its target.
        if (event.target !== event.currentTarget) return
        // A stray press on the backdrop must neither take the focus nor drop what was typed.
        event.preventDefault()
        if (!typedIn && !staysOnBackdrop) close()
      }}
      onCancel={(event) => event.preventDefault()}
      // After several Escapes the browser closes a dialog all the same. Only its owner may close it.
      onClose={({ currentTarget: dialog }) => {
        if (!dialog.open) dialog.showModal()
      }}
    >
      {children}
    </dialog>
  )
}
