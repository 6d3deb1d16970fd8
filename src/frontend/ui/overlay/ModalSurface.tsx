import { type KeyboardEvent, type ReactNode, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { focusFirst } from './focusFirst'
import type { SheetProps } from './Sheet'
import { layerEvents, useLayer } from './useLayer'

interface ModalSurfaceProps extends Pick<SheetProps, 'submit' | 'busy' | 'description' | 'onClose'> {
  /** Its heading is `${id}-title`, its description `${id}-description`. */
  id: string
  role?: 'dialog' | 'alertdialog'
  className: string
  children: ReactNode
}

const submits = (event: KeyboardEvent<HTMLElement>) =>
  event.key === 'Enter' &&
  !event.defaultPrevented &&
  !event.nativeEvent.isComposing &&
  // Search fields and lists have their own use for Enter; in a text of several lines it takes Ctrl.
  (event.ctrlKey ||
    event.metaKey ||
    (event.target instanceof Element && event.target.matches('input:not([role])')))

/** A `<dialog>` that shuts off the window behind it and belongs to the layer stack. */
export const ModalSurface = ({
  id,
  role = 'dialog',
  submit,
  busy = false,
  description,
  onClose,
  className,
  children,
}: ModalSurfaceProps) => {
  const ref = useRef<HTMLDialogElement>(null)
  const typedIn = useRef(false)
  const close = () => {
    if (!busy) onClose()
    return !busy
  }
  useLayer(ref, {
    kind: 'modal',
    dismiss: close,
    show: (element) => {
      if (element instanceof HTMLDialogElement && !element.open) element.showModal()
      focusFirst(element)
    },
  })
  return (
    <dialog
      ref={ref}
      role={role}
      tabIndex={-1}
      aria-labelledby={`${id}-title`}
      aria-describedby={description ? `${id}-description` : undefined}
      aria-busy={busy}
      className={cx(
        'cursor-default flex-col overflow-hidden whitespace-normal border border-hairline bg-surface text-left font-normal text-base text-strong shadow-float outline-none open:flex',
        'transition-[opacity,scale,translate] duration-160 starting:open:opacity-0',
        'backdrop:bg-scrim backdrop:transition-opacity starting:open:backdrop:opacity-0',
        className,
      )}
      {...layerEvents}
      onKeyDown={(event) => {
        if (submit && !submit.disabled && !busy && submits(event)) {
          event.preventDefault()
          submit.run()
        }
        layerEvents.onKeyDown?.(event)
      }}
      onInput={() => {
        typedIn.current = true
      }}
      onPointerDown={(event) => {
        event.stopPropagation()
        // The backdrop counts as the dialog itself. A stray press there must not drop what was typed.
        if (event.target === event.currentTarget && !typedIn.current) close()
      }}
      onCancel={(event) => event.preventDefault()}
    >
      {children}
    </dialog>
  )
}
