import { explainFailure } from '@/backend/connections/explainFailure'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { FileFilter } from '@/bridge/shell'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'

const ALL_FILES: FileFilter = { name: 'All Files', extensions: ['*'] }

const FILTERS: Partial<Record<string, FileFilter>> = {
  sqlite: { name: 'SQLite Databases', extensions: ['sqlite', 'sqlite3', 'db', 'db3'] },
  csv: { name: 'CSV / TSV Files', extensions: ['csv', 'tsv'] },
  excel: { name: 'Excel Workbooks', extensions: ['xlsx', 'xlsm'] },
  access: { name: 'Microsoft Access Databases', extensions: ['accdb', 'mdb'] },
}

const ANY_DATA_FILE: FileFilter = {
  name: 'Supported Data Files',
  extensions: ['sqlite', 'sqlite3', 'db', 'xlsx', 'csv', 'tsv', 'accdb', 'mdb'],
}

/** For the choice of a data file of this source type. */
const getFileDialogFilters = (sourceType: string | undefined): FileFilter[] => [
  FILTERS[sourceType ?? ''] ?? ANY_DATA_FILE,
  ALL_FILES,
]

export const registerConnectionHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  {
    connectionStore,
    savedQueryStore,
    insightStore,
    worksheetStore,
    libraryStore,
    providerRegistry,
    samplePackRegistry,
  }: Services,
): void =>
  requests.handle('connections', {
    list: () => connectionStore.list(),
    save: (input) => connectionStore.save(input),
    duplicate: (connectionId) => connectionStore.duplicate(connectionId),

    /** What belongs to the connection goes first, so that a failure leaves a profile to try again with. */
    delete: async (connectionId) => {
      await providerRegistry.disconnect(connectionId)
      savedQueryStore.deleteByConnection(connectionId)
      insightStore.deleteByConnection(connectionId)
      worksheetStore.deleteByConnection(connectionId)
      libraryStore.deleteByConnection(connectionId)
      return { ok: await connectionStore.delete(connectionId) }
    },

    test: async (input) => {
      const result = await providerRegistry.testConnection(input)
      if (result.ok) return result
      return { ...result, error: await explainFailure(connectionStore, input.id, result.error, input) }
    },

    connect: async (connectionId) => {
      try {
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

    pickLocalFile: async (sourceType) => {
      const filters = getFileDialogFilters(sourceType)
      const paths = await desktop.pickFiles({ title: 'Choose a data file', filters })
      return paths?.[0] ?? null
    },
  })
