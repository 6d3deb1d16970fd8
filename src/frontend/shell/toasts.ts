import { toast, useToasts } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { Outcome } from '@/shared/outcome'

interface ToastAction {
  label: string
  onClick: () => void
}

/** Reading time for each character, in milliseconds. */
const READING_PACE = 50

let shownToast = 0

export const clearToast = (): void => toast.close(shownToast)

/** Takes the place of the message before it. */
export const showToast = (
  message: string,
  tone: 'info' | 'success' | 'error' = 'info',
  action?: ToastAction,
): void => {
  clearToast()
  // The first line says what happened; servers and advice go on below it.
  const [text = '', ...detail] = message.split('\n')
  shownToast = toast[tone](text, {
    detail: detail.join('\n'),
    duration: Math.max(action ? 6500 : 3600, message.length * READING_PACE),
    ...(action && { action: { label: action.label, run: action.onClick } }),
  })
}

/** For a message that a later event makes untrue. Returns what takes it away. */
export const showPassingToast = (message: string): (() => void) => {
  showToast(message)
  const id = shownToast
  return () => toast.close(id)
}

/** Says that something is under way, unless it is done in a moment. Returns what takes the message away. */
export const showProgress = (message: string): (() => void) => {
  let shown = 0
  const timer = setTimeout(() => {
    shown = toast.info(message, { duration: Infinity })
  }, 300)
  return () => {
    clearTimeout(timer)
    toast.close(shown)
  }
}

/** For what one click takes out of a draft. No other message replaces the offer: each removal can be undone. */
export const offerUndo = (message: string, undo: () => void): void => {
  toast.info(message, { duration: 6500, action: { label: 'Undo', run: undo } })
}

/** As if the newest "Undo" in sight was pressed. Returns whether there is one. */
export const pressUndo = (): boolean => {
  const offer = useToasts.getState().findLast(({ action }) => action?.label === 'Undo')
  if (!offer) return false
  toast.close(offer.id)
  offer.action?.run()
  return true
}

/** The fallback is for errors without a text. */
export const reportFailure = (error: unknown, fallback: string): void =>
  showToast(extractErrorMessage(error) || fallback, 'error')

/** For a list's `catch`. No later message replaces this one, or the empty list would seem right. */
export const reportFailedList =
  <Fallback>(items: string, fallback: Fallback) =>
  (error: unknown): Fallback => {
    toast.error(`Failed to load ${items}`, { detail: extractErrorMessage(error) })
    return fallback
  }

/** Tells the user of a failure, and returns the outcome. */
export const attempt = async (fallback: string, act: () => Promise<void>): Promise<Outcome> => {
  try {
    await act()
    return { ok: true }
  } catch (error) {
    reportFailure(error, fallback)
    return { ok: false, error: extractErrorMessage(error) || fallback }
  }
}
