/** For a session's `begin`: with the edit the server would also end what the user has begun. */
export const refuseOpenTransaction = (isInTransaction: boolean): void => {
  if (!isInTransaction) return
  throw new Error('A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.')
}
