import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { WORKSHEETS_COME_LATER } from '@/frontend/worksheets/worksheetStore'
import { extractErrorMessage } from '@/shared/errorMessage'

export const reportWorksheetFailure = (
  get: GetWorkbench,
  error: unknown,
  fallback = 'Failed to open worksheet',
): void => {
  const message = extractErrorMessage(error) || fallback
  get().showToast(message, message === WORKSHEETS_COME_LATER ? 'info' : 'error')
}
