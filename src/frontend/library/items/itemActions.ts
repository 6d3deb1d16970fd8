/*
 * Carries out what clicks, buttons and menu entries do to library items, mostly by passing the
 * item on to the workbench store. The functions are plain ones that need no component around them.
 * Some open a tab with SQL built for the dialect of the current source, some report by toast, and
 * deletion hands back an `Outcome`.
 */
import type { ItemOf, LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { showToast } from '@/frontend/shell/toasts'
import { currentSource } from '@/frontend/state/items/currentSource'
import { deleteInsight } from '@/frontend/state/items/insightActions'
import { openItem } from '@/frontend/state/items/openItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { copyText } from '@/frontend/ui/clipboard/copyText'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { CatalogRoutine, CatalogTable } from '@/shared/data/schemaCatalog'
import type { Outcome } from '@/shared/outcome'
import { buildExecRoutineSql, buildSelectTopSql } from '@/shared/sql/objectSql'

/**
 * This holds the reader, not a state: each `getWorkbench()` call fetches the state of that moment.
 */
const getWorkbench = useWorkbenchStore.getState

export const tableOfItem = (item: ItemOf<'table' | 'view'>): CatalogTable =>
  item.kind === 'table' ? item.table : item.view

/** What a plain click does. A saved query shows its text, also one that was drawn. */
export const openLibraryItem = (item: LibraryItem): void =>
  item.kind === 'savedQuery' ? void getWorkbench().openSavedQuery(item.query, false, 'sql') : openItem(item)

export const queryTable = (table: CatalogTable): void =>
  void getWorkbench().createSqlTab(table.name, buildSelectTopSql(table, currentSource().dialect))

export const scriptCall = (routine: CatalogRoutine): void =>
  void getWorkbench().createSqlTab(routine.name, buildExecRoutineSql(routine, currentSource().dialect))

/**
 * A missing definition becomes an empty text. `commandsOf` offers copying just for routines that
 * have a definition.
 */
export const copyDefinition = async ({ fullName, definition = '' }: CatalogRoutine): Promise<void> => {
  if (await copyText(definition)) showToast(`Copied definition for ${fullName}`, 'success')
  else showToast('Unable to access clipboard', 'error')
}

export const openForExport = async ({ worksheet }: ItemOf<'worksheet'>): Promise<void> => {
  // The wait is needed because success is read from the worksheet store afterwards: a workbook
  // under this id means that it opened.
  await getWorkbench().openSavedWorksheet(worksheet)
  // If it didn't open, this message would replace the one that says why.
  if (useWorksheetStore.getState().workbooks[worksheet.id])
    showToast('Opened worksheet — use Export in the worksheet toolbar')
}

/** Shows the user the result by itself. */
export const deleteItem = async (item: LibraryItem): Promise<Outcome> => {
  switch (item.kind) {
    case 'insight':
      return deleteInsight(item.insight, `Deleted "${item.insight.name}"`)
    case 'savedQuery':
      return getWorkbench().deleteSavedQueries([item.query.id])
    case 'worksheet':
      return getWorkbench().deleteSavedWorksheet(item.worksheet.id)
    // The remaining kinds are refused without calling the store. `DELETE_LABELS` in the item menu
    // names the same three kinds as the cases above.
    default:
      return { ok: false, error: 'Only saved items can be deleted here.' }
  }
}
