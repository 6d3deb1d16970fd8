/** The error's code, such as "ENOENT"; empty when it has none. */
export const readErrorCode = (error: unknown): string =>
  error instanceof Error && 'code' in error ? String(error.code) : ''

export const isDiskFull = (error: unknown): boolean => ['ENOSPC', 'EDQUOT'].includes(readErrorCode(error))
