import { isDiskFull } from './errorCode'

/** The text of whatever was thrown. */
export const extractErrorMessage = (error: unknown): string => {
  // A host with several addresses fails with one error for each of them, and no text of its own.
  if (error instanceof AggregateError && !error.message)
    return error.errors.map(extractErrorMessage).join('; ')
  if (isDiskFull(error)) return 'The disk is full. Make room on it, then try again.'
  if (error instanceof Error) return error.message
  if (typeof error === 'string') return error
  try {
    return JSON.stringify(error) ?? 'Unknown error'
  } catch {
    return 'Unknown error'
  }
}
