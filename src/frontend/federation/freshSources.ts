import { countOf } from '@/shared/counts'
import { extractErrorMessage } from '@/shared/errorMessage'
import { extractFederationSessionId } from '@/shared/federation/federationConnectionId'
import { getOrMake } from '@/shared/getOrMake'
import { createTurns, type Turns } from '@/shared/turns'
import { useFederationStore } from './federationStore'

const turns = new Map<string, Turns>()

const takeTurn = async <T>(connectionId: string, act: (sessionId: string) => Promise<T>) => {
  const sessionId = extractFederationSessionId(connectionId)
  return sessionId === null ? undefined : getOrMake(turns, sessionId, createTurns)(act)(sessionId)
}

/**
 * For whatever refreshes something that may read a sandbox: its sources are read again, once for each refresh. Tells
 * which of them could not be.
 */
export const refreshSources = async (connectionId = ''): Promise<string | null> => {
  const { refreshAllSources } = useFederationStore.getState()
  try {
    const failures = (await takeTurn(connectionId, refreshAllSources)) ?? []
    if (failures.length === 0) return null
    const reasons = failures.map(({ alias, error }) => `${alias}: ${error}`)
    const count = countOf(failures.length, 'source')
    return [`${count} could not be refreshed. Earlier rows stay.`, ...reasons].join('\n')
  } catch (error) {
    return extractErrorMessage(error)
  }
}

/** Rows that are read during a refresh would be of two times. */
export const untilSourcesAreFresh = async (connectionId: string): Promise<void> => {
  await takeTurn(connectionId, async () => {})
}
