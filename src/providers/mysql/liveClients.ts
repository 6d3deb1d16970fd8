import type { Socket } from 'node:net'
import type { PoolConnection } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import { answersInTime } from '@/providers/common/answersInTime'

// The client's types leave this out.
declare module 'mysql2' {
  interface PoolConnection {
    readonly stream: Socket
  }
}

/** The line of a client that doesn't answer is cut, or all that it was and will be asked would wait for ever. */
export const isAlive = async (client: PoolConnection): Promise<boolean> => {
  const answers = await answersInTime(client.promise().ping())
  if (!answers) client.stream.destroy()
  return answers
}

const usedBefore = new WeakSet<PoolConnection>()

/** The pool's own promise connection would return all rows of a result at once. */
export const getClient = async (pool: Pool): Promise<PoolConnection> => {
  const client = await new Promise<PoolConnection>((resolve, reject) => {
    pool.pool.getConnection((error, opened) => (error ? reject(error) : resolve(opened)))
  })
  // One that has been idle may have died meanwhile, and is replaced.
  if (usedBefore.has(client) && !(await isAlive(client))) return getClient(pool)
  usedBefore.add(client)
  return client
}
