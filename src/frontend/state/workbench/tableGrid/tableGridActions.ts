/*
 * Builds the store actions that work on tables open in tabs: switching between rows and schema,
 * staging edits, bringing the held rows in line with changes, and moving to another limit, page,
 * sort or filter. State that belongs to a table is found by its full name in a session, so an
 * action can reach a table that isn't in front. Cell patches, added rows and removed rows change
 * the held result in place of a new read, while a new limit, page or sort goes through
 * openTableGrid. Those paging actions work on the table shown and, without one, just store the
 * setting.
 */
import { savePreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { showToast } from '@/frontend/shell/toasts'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import type { TableGridActions } from '@/frontend/state/workbench/workbenchActions'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { appendRow, editsWithoutRow, patchCells, removeRow } from './gridRows'
import {
  findSession,
  findTableOfTab,
  holdsRowChanges,
  refusesOtherRows,
  showSession,
  showsTable,
  stopTableLoad,
  withSession,
  withTableForms,
  withUnsavedChanges,
} from './gridSessions'
import { createOpenTableGrid } from './openTableGrid'
import { reloadAfterLoad, reloadTables } from './reloadTables'
import type { TableGridSession } from './tableGridSession'

/** A table without an estimate goes on without one. */
const withMoreRows = (catalog: SchemaCatalog | null, fullName: string, more: number) =>
  catalog && {
    ...catalog,
    tables: catalog.tables.map((table) =>
      table.fullName === fullName && table.rowCountEstimate !== undefined
        ? { ...table, rowCountEstimate: Math.max(0, table.rowCountEstimate + more) }
        : table,
    ),
  }

export const createTableGridActions: ActionGroup<TableGridActions> = (set, get) => {
  // Counts a change to rows as a use of the table in the library. Nothing is recorded when no
  // table is found for the name.
  const recordChange = (fullName: string) => {
    const table = findTableOfTab(get(), fullName)
    if (table) recordTableLibraryAccess(get().activeConnectionId, table)
  }

  // Runs the change inside set, so two changes in a row build on each other's result. Without a
  // session or loaded rows the state is returned as it was, and a late change has no effect.
  const changeResult = (
    fullName: string,
    change: (result: QueryResult, session: TableGridSession) => QueryResult,
  ) =>
    set((state) => {
      const session = findSession(state, fullName)
      return session?.result
        ? withSession(state, { ...session, result: change(session.result, session) })
        : state
    })

  const shownTable = () => get().gridTable ?? get().selectedTable

  // The load arguments are those of openTableGrid, and the table among them decides whose session
  // is asked. A refusal ends here, before anything is stored, so limit, page and sort stay in step
  // with the rows held.
  const loadOtherRows = async (doing: string, ...load: Parameters<TableGridActions['openTableGrid']>) => {
    const session = findSession(get(), load[0].fullName)
    if (!session || !refusesOtherRows(session, doing)) await get().openTableGrid(...load)
  }

  return {
    openTableGrid: createOpenTableGrid(set, get),

    cancelTableGridLoading: () => {
      const stopped = stopTableLoad(set, get)
      if (stopped) reloadAfterLoad(stopped, set, get)
      showToast('Table preview cancelled')
    },

    setTableTabSubView: (fullName, subView) => {
      const table = findTableOfTab(get(), fullName)
      if (!table) return
      set(({ workspaceTabs }) => ({
        workspaceTabs: workspaceTabs.map((tab) =>
          showsTable(tab, fullName) ? { ...tab, tableSubView: subView, isPreview: false } : tab,
        ),
      }))
      // Read after the tab has changed. Rows that are held and not being loaded are shown from the
      // session; a missing result or a load under way goes to openTableGrid instead.
      const session = findSession(get(), fullName)
      if (subView === 'schema') set({ selectedTable: table, selectedRoutine: null, activeView: 'explorer' })
      else if (session?.result && !session.loading) set(showSession(session))
      else void get().openTableGrid(table)
    },

    keepTableForms: (fullName, forms) => set((state) => withTableForms(state, fullName, forms)),

    setUnsavedRowChanges: (fullName, unsaved) => {
      set((state) => {
        const session = findSession(state, fullName)
        return session ? withUnsavedChanges(state, session, unsaved) : state
      })
      // An outdated table whose reload had to wait for row changes is read anew once the last of
      // them is gone. Reading the state after the set matters here, and the empty object lets a
      // missing session fall through.
      const { isOutdated, loading } = findSession(get(), fullName) ?? {}
      if (isOutdated && !loading && !holdsRowChanges(unsaved))
        void reloadTables(set, get, (table) => table.fullName === fullName)
    },

    patchTableGridCells: (fullName, patches) => {
      if (patches.length === 0) return
      recordChange(fullName)
      changeResult(fullName, (result) => patchCells(result, patches))
    },

    appendTableGridRow: (fullName, insertedRow) => {
      recordChange(fullName)
      changeResult(fullName, (result, { table }) => appendRow(result, table, insertedRow))
      set(({ catalog }) => ({ catalog: withMoreRows(catalog, fullName, 1) }))
    },

    removeTableGridRow: (fullName, rowIndex) => {
      recordChange(fullName)
      changeResult(fullName, (result) => removeRow(result, rowIndex))
      // Staged edits point to rows by index, so they have to follow the removal: with row 2 gone,
      // what was row 5 is now row 4. Waiting edits and those being sent are adjusted in the same
      // update as the estimate.
      set((state) => {
        const session = findSession(state, fullName)
        const catalog = withMoreRows(state.catalog, fullName, -1)
        // No session means no edits to adjust, but the row count estimate still falls, and stops
        // at 0.
        if (!session) return { catalog }
        const cellEdits = editsWithoutRow(session.unsaved.cellEdits, rowIndex)
        const saving = session.saving && {
          ...session.saving,
          edits: editsWithoutRow(session.saving.edits, rowIndex),
        }
        return {
          ...withUnsavedChanges(state, { ...session, saving }, { ...session.unsaved, cellEdits }),
          catalog,
        }
      })
    },

    setGridLimit: async (limit) => {
      // Saved before the table is asked, so the preference holds even if the open table refuses to
      // load other rows.
      savePreferredRowLimit(limit)
      const table = shownTable()
      // Back to page 1, because a page number means other rows under another limit: page 3 starts
      // at row 101 with 50 rows a page, but at row 201 with 100.
      if (table) await loadOtherRows('changing the row limit', table, limit, 1)
      else set({ gridLimit: limit, gridPage: 1 })
    },

    setGridPage: async (requested) => {
      const table = shownTable()
      // Pages count from 1, so 0 or -2 becomes 1. There is no upper bound at this point.
      const page = Math.max(1, requested)
      if (table) await loadOtherRows('changing pages', table, get().gridLimit, page)
      else set({ gridPage: page })
    },

    setGridSort: async (sortBy) => {
      const table = shownTable()
      if (table) await loadOtherRows('changing sort order', table, get().gridLimit, 1, sortBy)
      else set({ gridSort: sortBy, gridPage: 1 })
    },

    setGridFilter: (filter) => {
      const table = shownTable()
      const session = table && findSession(get(), table.fullName)
      // The filter goes both to the shown grid and to the table's session, which keeps it while
      // another tab is in front. No rows are loaded, so unsaved edits don't stand in its way.
      set(({ tableGridSessions }) => ({
        gridFilter: filter,
        ...(session && {
          tableGridSessions: {
            ...tableGridSessions,
            [session.table.fullName]: { ...session, globalFilter: filter },
          },
        }),
      }))
    },
  }
}
