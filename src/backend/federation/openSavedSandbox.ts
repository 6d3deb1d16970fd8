/*
 * Opens a saved sandbox as a live session by staging the sources of its recipe one after the
 * other. Each source first gets its upstream connection ready, and a failure becomes a warning
 * that the session keeps. The recipe is read at the start and marked as opened at the end, which
 * also shows whether it was deleted in between.
 */
import type { Services } from '@/backend/services'
import { createWaitOnce } from '@/shared/connections/noAnswer'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isAliasTaken } from '@/shared/federation/aliases'
import { findSessionToClose } from '@/shared/federation/federationSession'
import type { SandboxOpenResult, SandboxOpenWarning } from '@/shared/federation/savedSandbox'
import { ZOZORUD_DEMO_SOURCES } from '@/shared/samples/zozorUdDemo'

/** A sample's files and its connection may not exist yet on this computer. */
const ensureUpstreamConnectionReady = async (
  { providerRegistry, connectionStore, samplePackRegistry }: Services,
  connectionId: string,
): Promise<void> => {
  if (providerRegistry.isConnected(connectionId)) return
  // Comes before the lookup in the connection store, because a demo connection that doesn't exist
  // yet would be reported there as deleted.
  if (ZOZORUD_DEMO_SOURCES.some(({ source }) => source.connectionId === connectionId)) {
    await samplePackRegistry.openSamplePack(connectionId)
    return
  }
  if (!(await connectionStore.get(connectionId)))
    throw new Error(`Connection "${connectionId}" no longer exists.`)
  await samplePackRegistry.ensureSamplePackReadyByConnectionId(connectionId)
  await providerRegistry.ensureActive(connectionId)
}

/**
 * Stages the sources that the sandbox's session lacks. If one fails, the others go on. The session takes the
 * sandbox's id, so that the work saved in it is found again.
 */
export const openSavedSandbox = async (services: Services, id: string): Promise<SandboxOpenResult> => {
  const { federationService: federation, savedSandboxStore: store } = services
  const sandbox = store.get(id)
  if (!sandbox) throw new Error(`Saved Cross-Source Sandbox "${id}" was not found.`)

  // Has to happen before createSession, which refuses a new session once the limit is reached.
  const surplus = findSessionToClose(federation.listSessions(), id)
  if (surplus) await federation.closeSession(surplus.sessionId)
  const { sessionId, sources: staged } = await federation.createSession(sandbox.name, id)

  const warnings: SandboxOpenWarning[] = []
  const ask = createWaitOnce()
  for (const { alias, rowBudget, source, connectionName } of sandbox.sources) {
    // An already open session returns with its sources, so opening it again stages only what is
    // missing.
    if (isAliasTaken(alias, staged)) continue
    try {
      await ask(source.connectionId, async () => {
        await ensureUpstreamConnectionReady(services, source.connectionId)
        await federation.addSource({ sessionId, alias, rowBudget, source })
      })
    } catch (error) {
      // The text is kept for later too: a query that names this alias gets it in place of the
      // engine's error.
      warnings.push({
        alias,
        connectionId: source.connectionId,
        connectionName,
        error: extractErrorMessage(error),
      })
    }
  }
  // Null means that the recipe was deleted during the staging. The session then has nothing to
  // belong to and is closed.
  const opened = store.touchLastOpened(id)
  if (opened) {
    // Before describeSession, whose summary includes these warnings.
    federation.noteUnreached(sessionId, warnings)
    return { ...federation.describeSession(sessionId), sandbox: opened, warnings }
  }
  await federation.closeSession(sessionId)
  throw new Error(`"${sandbox.name}" was deleted while it was opening.`)
}
