import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'

const report = (error: unknown) =>
  toast.error('Something went wrong.', { detail: extractErrorMessage(error) })

const onError = ({ error }: ErrorEvent) => {
  // Without an error it is a mere notice of the browser.
  if (error) report(error)
}

const onRejection = ({ reason }: PromiseRejectionEvent) => report(reason)

/** Shows uncaught errors to the user: otherwise a failing button would seem to do nothing. */
export const reportUncaught = () => {
  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  return () => {
    window.removeEventListener('error', onError)
    window.removeEventListener('unhandledrejection', onRejection)
  }
}
