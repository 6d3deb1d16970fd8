import { isRecord } from '@/shared/isRecord'

const CONFLICT_NUMBER = 334
const CONFLICT_TEXT = 'cannot have any enabled triggers if the statement contains an OUTPUT clause'

const saysConflict = (error: unknown): boolean =>
  isRecord(error) &&
  (error.number === CONFLICT_NUMBER ||
    (typeof error.message === 'string' && error.message.toLowerCase().includes(CONFLICT_TEXT.toLowerCase())))

/** SQL Server returns no new row from a table with triggers. Its client wraps the server's own record. */
export const isOutputTriggerConflictError = (error: unknown): boolean => {
  if (!isRecord(error)) return false
  const original = error.originalError
  return saysConflict(error) || saysConflict(original) || (isRecord(original) && saysConflict(original.info))
}
