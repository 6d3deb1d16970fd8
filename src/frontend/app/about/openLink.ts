/*
 * Hands a URL to the workbench and reports a failure as an error toast. A refused request and a
 * rejected call end the same way, so callers needn't handle the promise.
 */
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extractErrorMessage } from '@/shared/errorMessage'

/** In the system's browser or mail program. */
export const openLink = async (url: string): Promise<void> => {
  const fail = (reason: string) => showToast(`Could not open the link\n${reason}`, 'error')
  await workbench.app.openExternal(url).then(
    (outcome) => outcome.ok || fail(outcome.error),
    (error) => fail(extractErrorMessage(error)),
  )
}
