/*
 * Lists what can be done with a saved query. The ways to open it depend on the role and their
 * order on how the query was made; running, renaming and deleting do not depend on the role here.
 * Renaming only puts a draft into the explorer store, and the query itself is not changed by that
 * click.
 */
import { ChartColumn, CodeXml, FileSpreadsheet, GitBranch, Pencil, Play } from 'lucide-react'
import { handleOpenSavedQueryInWorksheet } from '@/frontend/explorer/actions/openSavedQueryInWorksheet'
import { startRename } from '@/frontend/explorer/explorerStore'
import { currentSource } from '@/frontend/state/items/currentSource'
import { deleteEntry } from '@/frontend/state/items/mayDelete'
import { openSavedQueryAsInsight } from '@/frontend/state/items/openItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuAction, MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { SavedQuery } from '@/shared/queries/savedQuery'

export const savedQueryMenu = (query: SavedQuery): MenuEntries => {
  const { showSqlEditor, showBrackwell, showInsights, showWorksheets } = currentSource().capabilities
  const { openSavedQuery, deleteSavedQueries } = useWorkbenchStore.getState()

  const inEditor: MenuAction = {
    icon: CodeXml,
    label: 'Open in SQL Editor',
    // The second argument says whether to run at once, which only 'Run' sets; the third picks
    // where the query opens.
    onSelect: () => void openSavedQuery(query, false, 'sql'),
  }
  const inWizard: MenuAction = {
    icon: GitBranch,
    label: 'Open in Brackwell',
    onSelect: () => void openSavedQuery(query, false, 'wizard'),
  }
  // A way the role hides is false here and stays in the list.
  const ways = [showSqlEditor && inEditor, showBrackwell && inWizard]

  // Queries made in the wizard offer it first. `reverse` changes the array in place, which is fine
  // as it is new on each call. If both ways are hidden, a plain 'Open' takes over.
  return [
    ...(isWizardSavedQuery(query) ? ways.reverse() : ways),
    !showSqlEditor &&
      !showBrackwell && { icon: ChartColumn, label: 'Open', onSelect: () => void openSavedQuery(query) },
    { icon: Play, label: 'Run', onSelect: () => void openSavedQuery(query, true) },
    showInsights && {
      icon: ChartColumn,
      label: 'Create Insight…',
      onSelect: () => openSavedQueryAsInsight(query),
    },
    showWorksheets && {
      icon: FileSpreadsheet,
      label: 'Open in Worksheet…',
      onSelect: () => void handleOpenSavedQueryInWorksheet(query),
    },
    { icon: Pencil, label: 'Rename…', shortcut: 'F2', onSelect: () => startRename('savedQuery', query) },
    { kind: 'separator' },
    deleteEntry({ kind: 'savedQuery', query }, () => void deleteSavedQueries([query.id])),
  ]
}
