import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import { answersInTime } from '@/providers/common/answersInTime'

export const isAlive = (client: PoolConnection): Promise<boolean> => answersInTime(client.promise().ping())

const usedBefore = new WeakSet<PoolConnection>()

/** The pool's own promise connection would return all rows of a result at once. */
export const getClient = async (pool: Pool): Promise<PoolConnection> => {
  const client = await new Promise<PoolConnection>((resolve, reject) => {
    pool.pool.getConnection((error, opened) => (error ? reject(error) : resolve(opened)))
  })
  // One that has been idle may have died meanwhile, and is replaced.
  if (usedBefore.has(client) && !(await isAlive(client))) {
    client.destroy()
    return getClient(pool)
  }
  usedBefore.add(client)
  return client
}
