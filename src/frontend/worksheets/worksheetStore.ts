import { create } from 'zustand'
import { runWithBreaks } from '@/frontend/common/createBreaks'
import { keepWithinReach } from '@/frontend/federation/federationStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { formatCount } from '@/shared/counts'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { cancelDraftAutosave, scheduleDraftAutosave } from './draftAutosave'
import type { GridSnapshotPayload } from './gridSnapshotPayload'
import {
  createBlankWorkbook,
  createWorkbookFromGridSnapshot,
  isUntouchedBlank,
  UNTITLED_WORKSHEET,
} from './newWorkbook'
import { openStoredWorkbook } from './openStoredWorkbook'
import { serializeWorkbook } from './serializeWorkbook'
import {
  createDefaultSession,
  hasTypedChanges,
  type WorksheetInternalClipboard,
  type WorksheetSession,
} from './session'
import { inWorksheetTurn } from './worksheetTurns'

export interface WorksheetState {
  /** The open workbooks by id. */
  workbooks: Record<string, OpenWorkbook>
  dirtyIds: Record<string, boolean>
  loadingIds: Record<string, true>
  sessions: Record<string, WorksheetSession>
  internalClipboard: WorksheetInternalClipboard | null
}

/** How workbooks come and go. What changes them lies in `actions/` and is loaded with the view. */
interface WorksheetActions {
  /** Text that is still being typed counts too. */
  isWorkbookDirty: (workbookId: string) => boolean
  /** A new blank workbook is dirty, and yet there is nothing in it to lose. */
  isWorkbookUntouched: (workbookId: string) => boolean
  resetForDisconnect: () => void
  /**
   * Null if there is no such workbook, or if it is no longer wanted. Without `isDraft`, loads the saved
   * workbook or else its draft.
   */
  loadWorkbookById: (workbookId: string, isDraft?: boolean) => Promise<OpenWorkbook | null>
  /** The open workbooks as they are stored now. Unsaved changes stay. */
  showStored: () => Promise<void>
  saveWorkbook: (workbookId: string, name?: string) => Promise<OpenWorkbook | null>
  /** Drops the workbook's unsaved edits. Ends when its draft is gone. */
  closeWorkbook: (workbookId: string) => Promise<void>
  renameWorkbook: (workbookId: string, name: string) => Promise<void>
  createAndOpenFromGrid: (
    payload: GridSnapshotPayload,
    connectionId: string,
    connectionName: string,
  ) => OpenWorkbook
  createAndOpenBlank: (connectionId: string, name?: string) => OpenWorkbook
}

const NOTHING_OPEN: WorksheetState = {
  workbooks: {},
  dirtyIds: {},
  loadingIds: {},
  sessions: {},
  internalClipboard: null,
}

/** The formula engine is no part of the page's first load. */
const loadEngine = () => import('./actions/mutateWorkbook')

/** Requests for the same workbook share one load. */
const loads = new Map<string, Promise<OpenWorkbook | null>>()

const writeSaved = (workbook: OpenWorkbook) =>
  inWorksheetTurn(workbook.id, async () => {
    await keepWithinReach(workbook.connectionId, 'Export it to keep its rows.')
    return workbench.worksheets.save(await serializeWorkbook(workbook), workbook.id)
  })

const deleteDraft = async (id: string): Promise<void> => {
  // A draft that stays behind does no harm: it expires.
  await workbench.worksheets.delete(id, true).catch(() => {})
}

const without = <Value>(entries: Record<string, Value>, id: string): Record<string, Value> =>
  Object.fromEntries(Object.entries(entries).filter(([key]) => key !== id))

const savedName = (name: string): string => name.replace(/\s+—\s+Draft$/, '').trim() || UNTITLED_WORKSHEET

const firstSession = ({ sheets }: OpenWorkbook): WorksheetSession =>
  createDefaultSession({ row: sheets[0]?.sourceBinding?.hasHeaderRow ? 1 : 0, col: 0 })

const tellWhatDidNotFit = ({ rows, columns }: GridSnapshotPayload, kept: SourceRangeBinding): void => {
  const parts = [
    kept.rowCount < rows.length && `${formatCount(kept.rowCount)} of ${formatCount(rows.length)} rows`,
    kept.columns.length < columns.length &&
      `${kept.columns.length} of ${formatCount(columns.length)} columns`,
  ].filter(Boolean)
  if (parts.length > 0) showToast(`A worksheet has room for only the first ${parts.join(' and ')}`)
}

export const useWorksheetStore = create<WorksheetState & WorksheetActions>((set, get) => {
  const admit = (
    workbook: OpenWorkbook,
    session = firstSession(workbook),
    dirty = workbook.isDraft,
  ): OpenWorkbook => {
    updateWorkbook(workbook.id, { workbook, session, dirty })
    return workbook
  }

  const isBeingTypedIn = (id: string): boolean => {
    const [workbook, editing] = [get().workbooks[id], get().sessions[id]?.editing]
    return Boolean(workbook && editing && hasTypedChanges(workbook, editing))
  }

  const dropUnsavedEdits = async (id: string): Promise<void> => {
    cancelDraftAutosave(id)
    // At once, since the program may be ending, and again after a draft that is being written.
    if (get().dirtyIds[id]) await Promise.all([deleteDraft(id), inWorksheetTurn(id, () => deleteDraft(id))])
  }

  return {
    ...NOTHING_OPEN,

    isWorkbookDirty: (id) => get().dirtyIds[id] === true || isBeingTypedIn(id),

    isWorkbookUntouched: (id) => {
      const workbook = get().workbooks[id]
      return workbook !== undefined && isUntouchedBlank(workbook) && !isBeingTypedIn(id)
    },

    resetForDisconnect: () => {
      Object.keys(get().workbooks).forEach(dropUnsavedEdits)
      loads.clear()
      set(NOTHING_OPEN)
    },

    loadWorkbookById: async (id, isDraft) => {
      const known = get().workbooks[id] ?? loads.get(id)
      if (known) return known
      const isWanted = () => loads.get(id) === load
      const load: Promise<OpenWorkbook | null> = Promise.all([
        inWorksheetTurn(id, () => workbench.worksheets.open(id, isDraft)),
        loadEngine(),
      ])
        .then(async ([pieces, { recalculatorOf }]) => {
          const workbook = await runWithBreaks(openStoredWorkbook(pieces))
          if (!workbook) return null
          const session = firstSession(workbook)
          const calculated = await runWithBreaks(recalculatorOf(session).inSteps(workbook))
          return isWanted() ? admit(calculated, session, isDraft || workbook.isDraft) : null
        })
        .finally(() => {
          if (!isWanted()) return
          loads.delete(id)
          set({ loadingIds: without(get().loadingIds, id) })
        })
      loads.set(id, load)
      set({ loadingIds: { ...get().loadingIds, [id]: true } })
      return load
    },

    showStored: async () => {
      const { workbooks, isWorkbookDirty, closeWorkbook, loadWorkbookById } = get()
      const unchanged = Object.keys(workbooks).filter((id) => !isWorkbookDirty(id))
      await Promise.all(unchanged.map((id) => closeWorkbook(id)))
      await Promise.all(unchanged.map((id) => loadWorkbookById(id)))
    },

    createAndOpenFromGrid: (payload, connectionId, connectionName) => {
      const workbook = admit(createWorkbookFromGridSnapshot(payload, connectionId, connectionName))
      const binding = workbook.sheets[0]?.sourceBinding
      if (binding) tellWhatDidNotFit(payload, binding)
      scheduleDraftAutosave(workbook)
      return workbook
    },

    createAndOpenBlank: (connectionId, name) => admit(createBlankWorkbook(connectionId, name)),

    saveWorkbook: async (id, name) => {
      if (get().sessions[id]?.editing) (await loadEngine()).commitEdit(id, 'none')
      const before = get().workbooks[id]
      if (!before) return null
      const stillOpen = watchWorkbook(id)
      cancelDraftAutosave(id)
      const updatedAt = new Date().toISOString()
      const saved = { ...before, name: savedName(name ?? before.name), isDraft: false, updatedAt }
      try {
        await writeSaved(saved)
      } catch (error) {
        const unsaved = stillOpen()
        if (unsaved) scheduleDraftAutosave(unsaved)
        throw error
      }
      const now = stillOpen()
      if (!now) return saved
      const dirty = now.sheets !== before.sheets
      // A new name follows by itself, and needs no draft.
      if (!dirty) cancelDraftAutosave(id)
      const isRenamed = now.name !== before.name
      const workbook = { ...now, name: isRenamed ? now.name : saved.name, isDraft: false, updatedAt }
      updateWorkbook(id, { workbook, dirty })
      useLibraryStore.getState().recordItemAccess(saved.connectionId, 'worksheets', id)
      return saved
    },

    renameWorkbook: async (id, requested) => {
      const before = get().workbooks[id]
      const name = requested.trim()
      if (!before || !name) return
      const stillOpen = watchWorkbook(id)
      const workbook = { ...before, name, updatedAt: new Date().toISOString() }
      updateWorkbook(id, { workbook })
      // Edits on their way into a draft would take the old name along.
      if (get().dirtyIds[id]) scheduleDraftAutosave(workbook)
      try {
        await inWorksheetTurn(id, async () => {
          if (!stillOpen()?.isDraft) await workbench.worksheets.rename(id, name)
        })
      } catch (error) {
        const now = stillOpen()
        if (now?.name === name) updateWorkbook(id, { workbook: { ...now, name: before.name } })
        throw error
      }
    },

    closeWorkbook: async (id) => {
      const { workbooks, dirtyIds, loadingIds, sessions } = get()
      const dropped = dropUnsavedEdits(id)
      loads.delete(id)
      set({
        workbooks: without(workbooks, id),
        dirtyIds: without(dirtyIds, id),
        loadingIds: without(loadingIds, id),
        sessions: without(sessions, id),
      })
      await dropped
    },
  }
})

interface WorkbookUpdate {
  workbook?: OpenWorkbook
  session?: WorksheetSession
  dirty?: boolean
}

/** All in one step, so that no view sees half of a change. */
export const updateWorkbook = (id: string, { workbook, session, dirty }: WorkbookUpdate): void =>
  useWorksheetStore.setState(({ workbooks, sessions, dirtyIds }) => ({
    ...(workbook && { workbooks: { ...workbooks, [id]: workbook } }),
    ...(session && { sessions: { ...sessions, [id]: session } }),
    ...(dirty !== undefined && { dirtyIds: { ...dirtyIds, [id]: dirty } }),
  }))

/** Returns a function that gives the workbook as it is then, or undefined if it was closed in between. */
export const watchWorkbook = (id: string): (() => OpenWorkbook | undefined) => {
  const opening = useWorksheetStore.getState().sessions[id]?.opening
  return () => {
    const { workbooks, sessions } = useWorksheetStore.getState()
    return sessions[id]?.opening === opening ? workbooks[id] : undefined
  }
}
