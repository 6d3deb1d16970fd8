import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'

const report = (error: unknown) =>
  toast.error('Something went wrong.', { detail: extractErrorMessage(error) })

const onError = ({ error }: ErrorEvent) => {
  // Without an error it is a mere notice of the browser.
  if (error) report(error)
}

const onRejection = ({ reason }: PromiseRejectionEvent) => report(reason)

/** What nobody has caught is told all the same: a press that does nothing says nothing. */
export const reportUncaught = () => {
  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  return () => {
    window.removeEventListener('error', onError)
    window.removeEventListener('unhandledrejection', onRejection)
  }
}
