/*
 * Turns an error of the engine into the text a user reads: the original message, followed by
 * advice if its code or wording is a known one. The checks run from top to bottom and the first
 * match wins, so a specific code must stand before the prefix that covers it.
 */
import { readErrorCode } from '@/shared/errorCode'
import { extractErrorMessage } from '@/shared/errorMessage'

const OPEN_TRANSACTION = 'cannot start a transaction within a transaction'

const findAdvice = (code: string, message: string, readOnly: boolean): string | undefined => {
  if (message === OPEN_TRANSACTION) {
    return 'One that you began is still open: run COMMIT or ROLLBACK, then try again.'
  }
  if (code === 'SQLITE_NOTADB') {
    return 'Choose a SQLite database. If this is one, it is encrypted: decrypt it first with the program that encrypted it.'
  }
  // The prefix also covers extended codes, such as SQLITE_BUSY_SNAPSHOT.
  if (code.startsWith('SQLITE_BUSY')) {
    return 'Another program is using the file. Let it finish or close it, then try again.'
  }
  if (code.startsWith('SQLITE_CANTOPEN')) return 'Check that you may read the file and write to its folder.'
  // Has to precede the check for SQLITE_READONLY, which this code also begins with; otherwise a
  // moved file would get advice about permissions.
  if (code === 'SQLITE_READONLY_DBMOVED') {
    return 'The file was moved, deleted or replaced while it was open. Put it back, or disconnect and connect again.'
  }
  if (code.startsWith('SQLITE_READONLY')) {
    return readOnly
      ? 'This connection is read-only; its settings can change that.'
      : 'Allow writing to the file and its folder, or work on a copy.'
  }
}

/** The engine's own words and, where the user can do something about it, what. */
export const explainSqliteError = (error: unknown, readOnly: boolean): string => {
  const message = extractErrorMessage(error)
  const advice = findAdvice(readErrorCode(error), message, readOnly)
  // Without advice the message stays as it is, with no full stop added.
  return advice ? `${message}. ${advice}` : message
}
