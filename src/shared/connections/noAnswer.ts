import { extractErrorMessage } from '@/shared/errorMessage'

/** Begins the error of a read or run on an open connection whose server is gone. */
const LOST_SERVER = /^The server of .+ can’t be reached\./

/** The errors for a server that can't be reached, where no user name or password would help. */
export const NO_ANSWER = {
  refused: /\bECONNREFUSED\b|\(sequence\)/,
  unknownHost: /\b(ENOTFOUND|EAI_AGAIN|NJS-530)\b/,
  silence:
    /\b(ETIMEDOUT|EHOSTUNREACH|ENETUNREACH)\b|\btimeout\b|timed out|^Failed to connect to .+ in \d+ms/i,
}

export const isLostServer = (error: string | null | undefined): boolean => LOST_SERVER.test(error ?? '')

export const isNoAnswer = (error: string): boolean =>
  isLostServer(error) || Object.values(NO_ANSWER).some((pattern) => pattern.test(error))

/** Each wait for a server that is gone takes seconds. Whoever has several things to ask of it waits once. */
export const createWaitOnce = () => {
  const lost = new Map<string, unknown>()
  return async <T>(connectionId: string, ask: () => Promise<T>): Promise<T> => {
    if (lost.has(connectionId)) throw lost.get(connectionId)
    try {
      return await ask()
    } catch (error) {
      if (isLostServer(extractErrorMessage(error))) lost.set(connectionId, error)
      throw error
    }
  }
}

/** The clients of PostgreSQL and SQL Server have no code for a server that stays silent. */
const NO_WAY_THERE =
  /\b(?:ECONNREFUSED|ENOTFOUND|EAI_AGAIN|ETIMEDOUT|EHOSTUNREACH|ENETUNREACH|NJS-5[013]\d)\b|connection timeout$|trying to connect$|Failed to connect to .+ in \d+ms$/

/** Says in words what a client tells with a code. Later lines stay: they tell what became of the user's changes. */
export const describeLostServer = (error: string, connectionName: string): string => {
  const [first = '', ...others] = error.split('\n')
  if (!NO_WAY_THERE.test(first)) return error
  return [
    `The server of ${connectionName} can’t be reached. Is it running, and are you in its network?`,
    ...others,
  ].join('\n')
}
