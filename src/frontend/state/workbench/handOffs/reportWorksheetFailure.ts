/*
 * Shows a worksheet error as a toast, with the fallback for an empty message;
 * WORKSHEETS_COME_LATER appears as info.
 */
import { showToast } from '@/frontend/shell/toasts'
import { WORKSHEETS_COME_LATER } from '@/frontend/worksheets/worksheetStore'
import { extractErrorMessage } from '@/shared/errorMessage'

export const reportWorksheetFailure = (error: unknown, fallback = 'Failed to open worksheet'): void => {
  const message = extractErrorMessage(error) || fallback
  showToast(message, message === WORKSHEETS_COME_LATER ? 'info' : 'error')
}
