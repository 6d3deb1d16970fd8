/*
 * Shows a worksheet failure as a toast, in the error style unless the text is exactly
 * WORKSHEETS_COME_LATER, which is shown as information.
 */
import { WORKSHEETS_COME_LATER } from '@/frontend/worksheets/worksheetStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { GetWorkbench } from './actionGroup'

export const reportWorksheetFailure = (
  get: GetWorkbench,
  error: unknown,
  fallback = 'Failed to open worksheet',
): void => {
  const message = extractErrorMessage(error) || fallback
  get().showToast(message, message === WORKSHEETS_COME_LATER ? 'info' : 'error')
}
