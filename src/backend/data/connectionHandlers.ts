/*
 * Answers the page's requests about connections. Profiles are kept by the connection store, while
 * sessions are opened, tested and closed by the provider registry. A failed test or connect comes
 * back as a result with `ok: false`, after explainFailure has added what the user can do.
 */
import { getFileDialogFilters } from '@/backend/connections/dataFileFilters'
import { deleteSavedWork } from '@/backend/connections/deleteSavedWork'
import { explainFailure } from '@/backend/connections/explainFailure'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'

export const registerConnectionHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  services: Services,
): void => {
  const { connectionStore, providerRegistry, samplePackRegistry } = services
  requests.handle('connections', {
    list: () => connectionStore.list(),
    save: (input) => connectionStore.save(input),
    duplicate: (connectionId) => connectionStore.duplicate(connectionId),

    /** Deletes the connection's saved work first. If that fails, the profile is still there to try again. */
    delete: async (connectionId) => {
      await providerRegistry.disconnect(connectionId)
      await deleteSavedWork(services, connectionId)
      // False if there was no such profile, as when the same connection is deleted twice.
      return { ok: await connectionStore.delete(connectionId) }
    },

    test: async (input) => {
      const result = await providerRegistry.testConnection(input)
      if (result.ok) return result
      // The input also serves as the given secrets, so a password that came with it isn't reported
      // as lost. An input without an id skips that check.
      return { ...result, error: await explainFailure(connectionStore, input.id, result.error, input) }
    },

    connect: async (connectionId) => {
      try {
        // Stands inside the try, so a sample pack that can't be made ready is reported just like a
        // connection that fails.
        await samplePackRegistry.ensureSamplePackReadyByConnectionId(connectionId)
        return { ok: true, catalog: await providerRegistry.connectById(connectionId) }
      } catch (error) {
        return {
          ok: false,
          error: await explainFailure(connectionStore, connectionId, extractErrorMessage(error)),
        }
      }
    },

    disconnect: async (connectionId) => {
      await providerRegistry.disconnect(connectionId)
      return { ok: true }
    },

    listSessions: () => providerRegistry.listSessions(),

    pickLocalFile: (sourceType) =>
      desktop.pickFile({ title: 'Choose a data file', filters: getFileDialogFilters(sourceType) }),
  })
}
