/** Whether the system gave one of these reasons, such as "ENOENT". */
export const hasCode = (error: unknown, ...codes: string[]): boolean =>
  error instanceof Error && 'code' in error && codes.includes(String(error.code))
