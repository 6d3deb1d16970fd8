import type { QueryOutput } from './answerQuery'
import type { Stop } from './runningQueries'
import { GaveWayError, type UserRun } from './userSession'

type Output = QueryOutput | undefined

/** Stands around the read itself, which the user ends by needing the session. */
type UnlessWanted<Client> = (client: Client, work: () => Promise<QueryOutput>) => Promise<Output>

/**
 * Reads in the user's transaction, which alone sees its changes. Returns undefined if the user needed the session
 * before the end.
 */
export const readAsGuest = async <Client>(
  cancelStatement: (client: Client) => Promise<void>,
  read: (guest: Pick<UserRun, 'isReader' | 'giveWay'>, unlessWanted: UnlessWanted<Client>) => Promise<Output>,
): Promise<Output> => {
  let isWanted = false
  let stop: Stop | undefined
  let stopping: Promise<unknown> | undefined
  const giveWay = () => {
    isWanted = true
    stopping = stop?.()
  }
  const unlessWanted: UnlessWanted<Client> = async (client, work) => {
    if (isWanted) return undefined
    stop = () => cancelStatement(client)
    try {
      return await work()
    } finally {
      stop = undefined
      await stopping
    }
  }
  try {
    const output = await read({ isReader: true, giveWay }, unlessWanted)
    return isWanted && output?.error !== undefined ? undefined : output
  } catch (error) {
    if (error instanceof GaveWayError) return undefined
    throw error
  }
}
