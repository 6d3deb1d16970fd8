/*
 * Drives one project import as a small state machine with its own zustand store. A path from the
 * picker or the caller is inspected, the user's choices gather in the store, and confirm sends
 * them with the inspected path, asking the host before the write and again if some local items are
 * newer. The work field says which step is running and keeps steps from overlapping, while the
 * request counter makes late answers from a superseded step harmless.
 */
import { createStore } from 'zustand'
import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import { restorePortableRendererPreferences } from '@/frontend/projects/projectPreferences'
import { withdrawFileQuestion } from '@/frontend/shell/fileDialog/fileDialogStore'
import { reportFailure } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extractErrorMessage } from '@/shared/errorMessage'
import { fileNameOf } from '@/shared/fileNameOf'
import { createLatestRequest } from '@/shared/latestRequest'
import type { ProjectImportMode, ProjectImportResult, SavedItem } from '@/shared/projects/projectImport'
import type {
  LocalFileResolution,
  ProjectConflictReport,
  ProjectInspection,
} from '@/shared/projects/projectInspection'

export interface OpeningHost {
  /** Called before anything is written, with the connections that a merge may change. False stops it. */
  askBeforeImport: (connectionIds: string[]) => Promise<boolean>
  /** Returns the ids of the items that stay as they are here. Null stops the import. */
  askWhoseVersion: (newerHere: SavedItem[]) => Promise<string[] | null>
  /**
   * Awaited before work is cleared, so the dialog stays busy until the host has finished.
   */
  onImported: (result: ProjectImportResult) => Promise<void>
  onClose: () => void
}

interface Opening {
  /**
   * Null means idle, the only state in which pick and confirm will start.
   */
  work: 'picking' | 'inspecting' | 'importing' | null
  inspection: ProjectInspection | null
  conflictMode: ProjectImportMode
  /** The data files that the user has located, by the connection's id in the file. */
  relinkedPaths: ReadonlyMap<string, string>
  importError: string
}

/**
 * Spread into the store at the start and at each inspection, so choices made for one file don't
 * carry over to the next. Its Map is shared between openings and must not be changed in place.
 */
const UNTOUCHED = { conflictMode: 'copy', relinkedPaths: new Map<string, string>(), importError: '' } as const

/**
 * Gives a thrown error the shape of a refused inspection, so the dialog has one way to show
 * failures.
 */
const unreadable = (filePath: string, error: unknown): ProjectInspection => ({
  ok: false,
  filePath,
  fileName: fileNameOf(filePath) || filePath,
  error: extractErrorMessage(error) || 'Failed to inspect project file.',
  errorCode: 'READ_ERROR',
})

/**
 * Gathers the local ids from all three kinds of match. A connection found in two of the lists
 * appears twice, as duplicates aren't removed.
 */
const listMatchingConnections = (conflicts: ProjectConflictReport): string[] => [
  ...conflicts.matchingConnectionIds,
  ...[...conflicts.matchingConnectionEndpoints, ...conflicts.matchingConnectionNames].map(
    ({ existingId }) => existingId,
  ),
]

/** One opening of the dialog, from the choice of a file to its import. */
export const createProjectOpening = (host: OpeningHost) => {
  const store = createStore<Opening>(() => ({ work: null, inspection: null, ...UNTOUCHED }))
  const { getState: get, setState: set } = store
  const { begin } = createLatestRequest()

  // The pending picker promise, kept so that leave can withdraw that very question.
  let asked: Promise<string | null> | undefined

  const inspect = async (filePath: string): Promise<void> => {
    // Another file mustn't replace the inspection and reset the choices while an import is
    // running. Picking is allowed through, because pick calls this with its own work still set.
    if (get().work === 'importing') return
    const isLatest = begin()
    set({ work: 'inspecting', ...UNTOUCHED })
    const inspection = await workbench.project
      .inspectFile(filePath)
      .catch((error) => unreadable(filePath, error))
    // If file B is requested while A is still being read, A's answer arrives with an outdated turn
    // and is dropped.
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
      // After leave has taken a new turn, an empty answer ends here, so the host isn't told to
      // close a second time.
      if (!isLatest()) return
      set({ work: null })
      // Cancelling the picker closes the dialog only if there is nothing to show; after “Choose
      // Another File…” the earlier refusal comes back.
      if (!get().inspection) host.onClose()
    } catch (error) {
      set({ work: null, inspection: unreadable('', error) })
    }
  }

  /** For when the dialog is gone: the user is no longer asked for a file. */
  const leave = () => {
    if (get().work !== 'picking' || !asked) return
    // Taking a new turn first makes the pending pick outdated before its question is withdrawn.
    begin()
    set({ work: null })
    withdrawFileQuestion(asked)
  }

  const locate = async ({ connectionId, sourceType }: LocalFileResolution): Promise<void> => {
    const { inspection } = get()
    try {
      const path = await workbench.project.pickRelinkFile(sourceType)
      // The path counts only if the same inspection is still shown, since connection ids belong to
      // one file. The Map is copied so that subscribers see a new value and the shared empty one
      // stays empty.
      if (path && get().inspection === inspection)
        set({ relinkedPaths: new Map(get().relinkedPaths).set(connectionId, path) })
    } catch (error) {
      reportFailure(error, 'Could not choose a file')
    }
  }

  const confirm = async (): Promise<void> => {
    // The choices are read once, so the first request and a possible second one carry the same
    // mode and paths.
    const { work, inspection, conflictMode, relinkedPaths } = get()
    if (work || !inspection?.ok) return
    set({ work: 'importing', importError: '' })
    const fail = (error: string) => set({ importError: error || 'Could not import project file.' })
    try {
      const isMerge = conflictMode === 'merge'
      // A copy passes an empty list, yet the host is still asked. The finally block clears work on
      // this early return too, and no error is shown.
      if (!(await host.askBeforeImport(isMerge ? listMatchingConnections(inspection.conflicts) : []))) return
      const request = {
        filePath: inspection.filePath,
        conflictMode,
        ...(relinkedPaths.size > 0 && { relinkedFilePaths: Object.fromEntries(relinkedPaths) }),
      }
      let result = await workbench.project.importProject(request)
      // The first call can come back with newer local items instead of a finished import; the
      // request is then repeated with the ids to keep. An empty array is truthy and goes ahead,
      // and only null stops.
      if (result.newerHere) {
        const keptItemIds = await host.askWhoseVersion(result.newerHere)
        if (!keptItemIds) return
        result = await workbench.project.importProject({ ...request, keptItemIds })
      }
      if (!result.ok) return fail(result.error)
      restorePortableRendererPreferences(result)
      await useBackgroundStore.getState().refreshCustomAssets()
      await host.onImported(result)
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
      // The same path isn't inspected again once its result is in, but a call during other work
      // does inspect, except while importing.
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
