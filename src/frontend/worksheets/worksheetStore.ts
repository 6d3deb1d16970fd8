import { create } from 'zustand'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { GridSnapshotPayload } from './gridSnapshotPayload'

export interface WorksheetState {
  /** The open workbooks by id. */
  workbooks: Record<string, WorkbookDocument>
  dirtyIds: Record<string, boolean>
}

export interface WorksheetActions {
  isWorkbookDirty: (workbookId: string) => boolean
  resetForDisconnect: () => void
  /** Null when there is no such workbook. */
  loadWorkbookById: (workbookId: string, isDraft: boolean) => Promise<WorkbookDocument | null>
  saveWorkbook: (workbookId: string, name?: string) => Promise<WorkbookDocument | null>
  closeWorkbook: (workbookId: string, discardDraft: boolean) => Promise<void>
  renameWorkbook: (workbookId: string, name: string) => void
  createAndOpenFromGrid: (
    payload: GridSnapshotPayload,
    connectionId: string,
    connectionName: string,
  ) => WorkbookDocument
  createAndOpenBlank: (connectionId: string, name?: string) => WorkbookDocument
}

export const WORKSHEETS_COME_LATER = 'Worksheets come with a later version.'

const notBuilt = () => {
  throw new Error(WORKSHEETS_COME_LATER)
}

export const useWorksheetStore = create<WorksheetState & WorksheetActions>((set, get) => ({
  workbooks: {},
  dirtyIds: {},
  isWorkbookDirty: (workbookId) => get().dirtyIds[workbookId] === true,
  resetForDisconnect: () => set({ workbooks: {}, dirtyIds: {} }),
  loadWorkbookById: async () => notBuilt(),
  saveWorkbook: async () => notBuilt(),
  closeWorkbook: async () => {},
  renameWorkbook: notBuilt,
  createAndOpenFromGrid: notBuilt,
  createAndOpenBlank: notBuilt,
}))
