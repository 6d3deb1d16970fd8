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

/**
 * Leaves the server's warnings, ROW_COUNT() and FOUND_ROWS() to the user, as a ping wouldn't, and brings the state of
 * the transaction, as an error doesn't.
 */
const ASK_NOTHING = 'GET DIAGNOSTICS @program_asks = NUMBER'

const pings = new WeakMap<PoolConnection, Promise<unknown>>()

/** Settles when the client has answered. It takes one question at a time, so a second one would wait twice as long. */
export const ping = (client: PoolConnection): Promise<unknown> => {
  const answer =
    pings.get(client) ??
    client
      .promise()
      .query(ASK_NOTHING)
      // Not every server knows that.
      .catch(() => client.promise().ping())
      .finally(() => pings.delete(client))
  pings.set(client, answer)
  return answer
}

/** The line of a client that doesn't answer is cut, or all that it was and will be asked would wait for ever. */
export const isAlive = async (client: PoolConnection): Promise<boolean> => {
  const answers = await answersInTime(ping(client))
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
