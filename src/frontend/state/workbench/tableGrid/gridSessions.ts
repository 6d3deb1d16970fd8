import { showToast } from '@/frontend/shell/toasts'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findTable } from '@/frontend/state/workbench/connections/findInCatalog'
import { findTableForms, holdsTypedForm, type TableForms } from '@/frontend/state/workbench/tableForms'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { countOf } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { sameName } from '@/shared/sql/sameName'
import { cancelTablePreview } from './cancelTablePreview'
import { hasDraftRow, type TableGridSession, type UnsavedRowChanges } from './tableGridSession'

type Part = Partial<WorkbenchState>

export const showsTable = (tab: WorkspaceTab, fullName: string): boolean =>
  tab.kind === 'table' && tab.tableFullName === fullName

/** Uses `hasOwn`, because a table may be called "constructor". */
export const findSession = (
  { tableGridSessions }: Pick<WorkbenchState, 'tableGridSessions'>,
  fullName: string,
): TableGridSession | undefined =>
  Object.hasOwn(tableGridSessions, fullName) ? tableGridSessions[fullName] : undefined

/** The table behind a tab. One that has left the catalog lives on in its session. */
export const findTableOfTab = (state: WorkbenchState, fullName: string) =>
  (state.catalog && findTable(state.catalog, { fullName })) ?? findSession(state, fullName)?.table

const gridFields = (session: TableGridSession) => ({
  gridTable: session.table,
  gridResult: session.result,
  gridLimit: session.limit,
  gridPage: session.page,
  gridSort: session.sortBy,
  gridFilter: session.globalFilter,
  gridLoading: session.loading,
  gridError: session.error,
})

/** The grid view with what the session holds. */
export const showSession = (session: TableGridSession) =>
  ({
    ...gridFields(session),
    selectedTable: session.table,
    selectedRoutine: null,
    activeView: 'grid',
  }) satisfies Part

/** The grid on screen changes with its session. */
export const withSession = (
  { tableGridSessions, gridTable }: WorkbenchState,
  session: TableGridSession,
): Part => ({
  tableGridSessions: { ...tableGridSessions, [session.table.fullName]: session },
  ...(gridTable?.fullName === session.table.fullName && gridFields(session)),
})

export const holdsRowChanges = (unsaved: UnsavedRowChanges | undefined): boolean =>
  unsaved !== undefined && (unsaved.cellEdits.length > 0 || hasDraftRow(unsaved))

/** Whether all that is unsaved of a table is typed in the forms of its schema page. */
export const holdsOnlyForms = (state: WorkbenchState, fullName: string): boolean =>
  holdsTypedForm(state, fullName) && !holdsRowChanges(findSession(state, fullName)?.unsaved)

/** The tab is marked exactly while something in it is not saved. */
export const withUnsavedChanges = (
  state: WorkbenchState,
  session: TableGridSession,
  unsaved: UnsavedRowChanges,
): Part => {
  const { fullName } = session.table
  const dirty = holdsRowChanges(unsaved) || holdsTypedForm(state, fullName)
  return {
    ...withSession(state, { ...session, unsaved }),
    workspaceTabs: labelTabs(state.workspaceTabs, (tab) => showsTable(tab, fullName), { dirty }),
  }
}

/** What is typed in a form marks the tab as well, which then is no longer a mere preview. */
export const withTableForms = (state: WorkbenchState, fullName: string, forms: TableForms): Part => {
  const tableForms = new Map(state.tableForms).set(fullName, {
    ...findTableForms(state, fullName),
    ...forms,
  })
  const isTyped = holdsTypedForm({ tableForms }, fullName)
  return {
    tableForms,
    workspaceTabs: labelTabs(state.workspaceTabs, (tab) => showsTable(tab, fullName), {
      dirty: isTyped || holdsRowChanges(findSession(state, fullName)?.unsaved),
      ...(isTyped && { isPreview: false }),
    }),
  }
}

/** A saved sort may name columns that the table has lost. */
export const keysOf = (sortBy: TableSortSpec[], { columns }: CatalogTable): TableSortSpec[] =>
  columns.length === 0
    ? sortBy
    : sortBy.filter((key) => columns.some(({ name }) => sameName(name, key.column)))

/** Whether unsaved work forbids other rows; the user is told. An example of `doing` is "changing pages". */
export const refusesOtherRows = ({ unsaved }: TableGridSession, doing: string): boolean => {
  const { length } = unsaved.cellEdits
  const work = hasDraftRow(unsaved) ? 'your draft new row' : length > 0 && countOf(length, 'staged edit')
  if (work) showToast(`Save or discard ${work} before ${doing}`)
  return work !== false
}

/** Only one page loads at a time. Its table goes back to the rows it holds. */
export const stopTableLoad = (set: SetWorkbench, get: GetWorkbench): string | undefined => {
  cancelTablePreview(set, get)
  const loading = Object.values(get().tableGridSessions).find((session) => session.loading)
  if (loading) set((state) => withSession(state, { ...loading, loading: false }))
  return loading?.table.fullName
}
