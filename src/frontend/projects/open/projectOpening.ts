import { createStore } from 'zustand'
import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import { restorePortableRendererPreferences } from '@/frontend/projects/projectPreferences'
import { withdrawFileQuestion } from '@/frontend/shell/fileDialog/fileDialogStore'
import { reportFailure } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extractErrorMessage } from '@/shared/errorMessage'
import { fileNameOf } from '@/shared/fileNameOf'
import { createLatestRequest } from '@/shared/latestRequest'
import type {
  ProjectImportMode,
  ProjectImportRequest,
  ProjectImportResult,
} from '@/shared/projects/projectImport'
import type {
  LocalFileResolution,
  ProjectConflictReport,
  ProjectInspection,
} from '@/shared/projects/projectInspection'

export interface OpeningHost {
  /** Called before anything is written, in a merge with what is in the file and here. Null stops it. */
  askBeforeImport: (matches: Matches) => Promise<Pick<ProjectImportRequest, 'keptItemIds'> | null>
  onImported: (result: ProjectImportResult) => Promise<void>
  onClose: () => void
}

interface Matches extends Pick<ProjectConflictReport, 'changedSince'> {
  connections: string[]
  items: string[]
}

interface Opening {
  work: 'picking' | 'inspecting' | 'importing' | null
  inspection: ProjectInspection | null
  conflictMode: ProjectImportMode
  /** The data files that the user has located, by the connection's id in the file. */
  relinkedPaths: ReadonlyMap<string, string>
  importError: string
}

const UNTOUCHED = { conflictMode: 'copy', relinkedPaths: new Map<string, string>(), importError: '' } as const

const unreadable = (filePath: string, error: unknown): ProjectInspection => ({
  ok: false,
  filePath,
  fileName: fileNameOf(filePath) || filePath,
  error: extractErrorMessage(error) || 'Failed to inspect project file.',
  errorCode: 'READ_ERROR',
})

const matchesOf = (conflicts: ProjectConflictReport): Matches => ({
  connections: [
    ...conflicts.matchingConnectionIds,
    ...[...conflicts.matchingConnectionEndpoints, ...conflicts.matchingConnectionNames].map(
      ({ existingId }) => existingId,
    ),
  ],
  items: [...conflicts.matchingQueryIds, ...conflicts.matchingInsightIds, ...conflicts.matchingWorksheetIds],
  changedSince: conflicts.changedSince,
})

/** One opening of the dialog, from the choice of a file to its import. */
export const createProjectOpening = ({ askBeforeImport, onImported, onClose }: OpeningHost) => {
  const store = createStore<Opening>(() => ({ work: null, inspection: null, ...UNTOUCHED }))
  const { getState: get, setState: set } = store
  const { begin } = createLatestRequest()

  let asked: Promise<string | null> | undefined

  const inspect = async (filePath: string): Promise<void> => {
    if (get().work === 'importing') return
    const isLatest = begin()
    set({ work: 'inspecting', ...UNTOUCHED })
    const inspection = await workbench.project
      .inspectFile(filePath)
      .catch((error) => unreadable(filePath, error))
    if (isLatest()) set({ work: null, inspection })
  }

  const pick = async (): Promise<void> => {
    if (get().work) return
    const isLatest = begin()
    set({ work: 'picking' })
    try {
      asked = workbench.project.pickOpenProjectFile()
      const filePath = await asked
      if (filePath) return await inspect(filePath)
      if (!isLatest()) return
      set({ work: null })
      if (!get().inspection) onClose()
    } catch (error) {
      set({ work: null, inspection: unreadable('', error) })
    }
  }

  /** For when the dialog is gone: the user is no longer asked for a file. */
  const leave = () => {
    if (get().work !== 'picking' || !asked) return
    begin()
    set({ work: null })
    withdrawFileQuestion(asked)
  }

  const locate = async ({ connectionId, sourceType }: LocalFileResolution): Promise<void> => {
    const { inspection } = get()
    try {
      const path = await workbench.project.pickRelinkFile(sourceType)
      if (path && get().inspection === inspection)
        set({ relinkedPaths: new Map(get().relinkedPaths).set(connectionId, path) })
    } catch (error) {
      reportFailure(error, 'Could not choose a file')
    }
  }

  const confirm = async (): Promise<void> => {
    const { work, inspection, conflictMode, relinkedPaths } = get()
    if (work || !inspection?.ok) return
    set({ work: 'importing', importError: '' })
    const fail = (error: string) => set({ importError: error || 'Could not import project file.' })
    try {
      const isMerge = conflictMode === 'merge'
      const kept = await askBeforeImport(
        isMerge ? matchesOf(inspection.conflicts) : { connections: [], items: [], changedSince: [] },
      )
      if (!kept) return
      const result = await workbench.project.importProject({
        filePath: inspection.filePath,
        conflictMode,
        ...kept,
        ...(relinkedPaths.size > 0 && { relinkedFilePaths: Object.fromEntries(relinkedPaths) }),
      })
      if (!result.ok) return fail(result.error)
      restorePortableRendererPreferences(result)
      await useBackgroundStore.getState().refreshCustomAssets()
      await onImported(result)
    } catch (error) {
      fail(extractErrorMessage(error))
    } finally {
      set({ work: null })
    }
  }

  return {
    store,
    /** Without a path the user is asked for one, unless there is a file to look at already. */
    start: (filePath: string | null) => {
      if (filePath)
        return filePath === get().inspection?.filePath && !get().work ? undefined : inspect(filePath)
      return get().inspection ? undefined : pick()
    },
    pick,
    leave,
    locate,
    confirm,
    setConflictMode: (conflictMode: ProjectImportMode) => set({ conflictMode }),
  }
}
