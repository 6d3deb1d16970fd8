import type { Pool } from 'pg'

/** Tells the server to stop what the process is doing; answers whether it was told. */
export const cancelStatement = async (pool: Pool, pid: number): Promise<boolean> => {
  try {
    await pool.query('SELECT pg_cancel_backend($1)', [pid])
    return true
  } catch {
    return false
  }
}
