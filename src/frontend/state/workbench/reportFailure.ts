import { extractErrorMessage } from '@/shared/errorMessage'
import type { GetWorkbench } from './actionGroup'

/** The fallback is for errors without a text. */
export const reportFailure = (get: GetWorkbench, error: unknown, fallback: string): void =>
  get().showToast(extractErrorMessage(error) || fallback, 'error')
