/** For a session's `begin`: the edit's commit would also end the user's transaction. */
export const refuseOpenTransaction = (isInTransaction: boolean): void => {
  if (!isInTransaction) return
  throw new Error('A transaction that you began is still open: run COMMIT or ROLLBACK, then try again.')
}
