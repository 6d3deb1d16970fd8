import type { ServerPool } from './client/serverPool'
import type { ServerSession } from './client/serverSession'

/** Lends one session of the server to one operation. Rejects when none can be had. */
export const withSession = async <T>(
  pool: ServerPool,
  use: (session: ServerSession) => Promise<T>,
): Promise<T> => {
  const session = await pool.acquire()
  try {
    return await use(session)
  } finally {
    await session.close()
  }
}
