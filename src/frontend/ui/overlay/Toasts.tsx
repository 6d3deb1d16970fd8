import { CircleAlert, CircleCheck, Info, X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { useLayers } from './layers'
import { surface } from './surface'
import { toast, useToasts } from './toast'
import { shownToasts, type Toast, toastDuration } from './toastList'

const looks = {
  success: { icon: CircleCheck, colour: 'text-mint-fg' },
  error: { icon: CircleAlert, colour: 'text-rose-fg' },
  info: { icon: Info, colour: 'text-accent' },
}

const ToastCard = ({ shown }: { shown: Toast }) => {
  const ref = useRef<HTMLDivElement>(null)
  const { id, tone, text, detail, action } = shown
  const duration = toastDuration(shown)
  useEffect(() => {
    if (duration === undefined || duration === Infinity) return
    // A message stays while the user reads it or reaches for it.
    const end = () => {
      if (ref.current?.parentElement?.matches(':hover, :focus-within')) timer = setTimeout(end, 1500)
      else toast.close(id)
    }
    let timer = setTimeout(end, duration)
    return () => clearTimeout(timer)
  }, [id, duration])
  const { icon: Icon, colour } = looks[tone]
  return (
    <div
      ref={ref}
      role={tone === 'error' ? 'alert' : undefined}
      className={cx(
        surface,
        'flex max-w-160 select-text items-start gap-2.5 rounded-xl py-1.5 pr-1.5 pl-3',
        'transition-[opacity,translate] duration-160 starting:translate-y-2 starting:opacity-0',
      )}
    >
      <Icon className={`mt-1.5 size-4 ${colour}`} />
      <div className="min-w-0 flex-1 py-1">
        <p className="wrap-anywhere max-h-40 overflow-y-auto font-medium">{text}</p>
        {detail && (
          <p className="wrap-anywhere mt-0.5 max-h-40 overflow-y-auto whitespace-pre-wrap text-secondary text-sm">
            {detail}
          </p>
        )}
      </div>
      {action && (
        <Button
          size="small"
          className="my-0.5"
          onClick={() => {
            toast.close(id)
            action.run()
          }}
        >
          {action.label}
        </Button>
      )}
      <IconButton
        icon={X}
        label="Close"
        size="small"
        data-series="close-message"
        className="my-0.5"
        onClick={() => toast.close(id)}
      />
    </div>
  )
}

/**
 * Over a dialog the messages stand at the top, for its buttons may reach down to the foot of the window; with a
 * drawer, beside it.
 */
const ToastRegion = ({ overDialog = false }) => {
  const toasts = useToasts()
  const ref = useRef<HTMLElement>(null)
  const newest = toasts.at(-1)?.id
  // The dialog around this region may have closed in the same step. The region is then drawn elsewhere.
  useEffect(() => {
    if (ref.current?.isConnected) ref.current.showPopover()
  }, [])
  useEffect(() => {
    // Showing the region again raises it above the menus and panels that have opened since.
    if (newest === undefined || useLayers.getState().length === 0 || !ref.current?.isConnected) return
    ref.current.hidePopover()
    ref.current.showPopover()
  }, [newest])
  return (
    <section
      ref={ref}
      popover="manual"
      aria-label="Notifications"
      className={cx(
        'pointer-events-none overflow-visible bg-transparent',
        overDialog
          ? 'top-2 right-[var(--drawer-width,0px)] bottom-auto left-0 mx-auto max-w-[calc(100%-32px-var(--drawer-width,0px))]'
          : 'top-auto right-[var(--toast-right,20px)] bottom-[calc(var(--toast-bottom,20px)+var(--corner-lift,0px))] left-auto max-w-[calc(100%-20px-var(--toast-right,20px))] transition-[right,bottom] duration-200',
      )}
    >
      <div
        aria-live="polite"
        className={cx('flex flex-col gap-2', overDialog ? 'items-center' : 'items-end')}
      >
        {shownToasts(toasts).map((shown) => (
          <ToastCard key={shown.id} shown={shown} />
        ))}
      </div>
    </section>
  )
}

/** The `ref` of a bar near the foot of the window: whatever floats in the corner stays above the bar. */
export const liftCorner = () => {
  const { style } = document.documentElement
  style.setProperty('--corner-lift', '108px')
  return () => void style.removeProperty('--corner-lift')
}

/** How far messages stay from the edges of the window, in pixels. */
export const placeToasts = ({ bottom, right }: { bottom: number; right: number }): void => {
  const { style } = document.documentElement
  style.setProperty('--toast-bottom', `${bottom}px`)
  style.setProperty('--toast-right', `${right}px`)
}

/** Shows the messages of `toast`. The window has one. */
export const Toasts = () => {
  const modal = useLayers((layers) => layers.findLast(({ kind }) => kind === 'modal'))
  // A modal dialog shuts off all that lies outside it, so the messages move into the top one.
  const host = modal && [...document.querySelectorAll('dialog')].find((dialog) => modal.holds(dialog))
  return host ? createPortal(<ToastRegion overDialog />, host) : <ToastRegion />
}
