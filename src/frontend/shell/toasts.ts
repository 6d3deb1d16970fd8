import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'

interface ToastAction {
  label: string
  onClick: () => void
}

/** A character more takes so many ms more to read. */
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

/** The fallback is for errors without a text. */
export const reportFailure = (error: unknown, fallback: string): void =>
  showToast(extractErrorMessage(error) || fallback, 'error')
