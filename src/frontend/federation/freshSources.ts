import { workbench } from '@/frontend/shell/workbench'
import { createWaitOnce } from '@/shared/connections/noAnswer'
import { countOf } from '@/shared/counts'
import { extractErrorMessage } from '@/shared/errorMessage'
import { extractFederationSessionId } from '@/shared/federation/federationConnectionId'
import type { SandboxOpenWarning } from '@/shared/federation/savedSandbox'
import { getOrMake } from '@/shared/getOrMake'
import { createTurns, type Turns } from '@/shared/turns'
import { stageAgain, takeUp } from './federationStore'

const turns = new Map<string, Turns>()

const takeTurn = async <T>(connectionId: string, act: (sessionId: string) => Promise<T>) => {
  const sessionId = extractFederationSessionId(connectionId)
  return sessionId === null ? undefined : getOrMake(turns, sessionId, createTurns)(act)(sessionId)
}

/** Stages all sources of an open session again, current or not. Those that can't be reached keep their rows. */
const refreshAll = async (sessionId: string): Promise<Pick<SandboxOpenWarning, 'alias' | 'error'>[]> => {
  const { federation } = workbench
  const session = (await federation.listSessions()).find((open) => open.sessionId === sessionId)
  if (!session) return []
  const failures = []
  if (session.unreached.length > 0) {
    const opened = await federation.openSaved(sessionId)
    takeUp(opened, { lastOpenWarnings: opened.warnings, unreachedSources: opened.warnings })
    failures.push(...opened.warnings)
  }
  const ask = createWaitOnce()
  for (const { id, alias, connectionId } of session.sources) {
    try {
      takeUp(await ask(connectionId, () => stageAgain(sessionId, id)))
    } catch (error) {
      failures.push({ alias, error: extractErrorMessage(error) })
    }
  }
  return failures
}

/**
 * For whatever refreshes something that may read a sandbox: its sources are read again, once for each refresh. Tells
 * which of them could not be.
 */
export const refreshSources = async (connectionId = ''): Promise<string | null> => {
  try {
    const failures = (await takeTurn(connectionId, refreshAll)) ?? []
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
