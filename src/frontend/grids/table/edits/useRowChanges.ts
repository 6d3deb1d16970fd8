import { findSession } from '@/frontend/state/workbench/tableGrid/gridSessions'
import {
  NO_UNSAVED_CHANGES,
  type TableGridSession,
} from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

type RowChanges = Pick<TableGridSession, 'unsaved' | 'saving' | 'draftFailure'>

const NONE: RowChanges = { unsaved: NO_UNSAVED_CHANGES }

/** A part of what is unsaved in the table on screen: a key in the new row draws only what shows that row. */
export const useRowChanges = <Part>(select: (changes: RowChanges) => Part): Part =>
  useWorkbenchStore((state) =>
    select((state.gridTable && findSession(state, state.gridTable.fullName)) ?? NONE),
  )
