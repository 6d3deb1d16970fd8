/*
 * Shows the current sort of a table next to the view saved for it, and lets the user save, reset
 * or clear them. The sort and limit come from the page, the saved view from the stored
 * preferences, of which the chip holds a copy in its state. Each handler changes the preference
 * and that copy together, so the label and the colour follow at once.
 */
import { Check, X } from 'lucide-react'
import { useState } from 'react'
import { areTableSortsEqual } from '@/frontend/grids/tableSorts'
import { showToast } from '@/frontend/shell/toasts'
import { clearTableViewPref, loadTableViewPref, saveTableViewPref } from '@/frontend/state/tableViewPrefs'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { toneLook } from '@/frontend/ui/tone'
import type { TableEditing } from './edits/useTableEditing'
import type { TablePage } from './useTablePage'

interface SortChipProps {
  connectionId: string
  page: TablePage
  editing: TableEditing
}

const press = 'h-4.5 shrink-0 rounded-full transition-colors hover:bg-current/15'

/** The order of the rows, and whether the table opens in it. */
export const SortChip = ({ connectionId, page: { sortBy, limit }, editing }: SortChipProps) => {
  const { fullName, hasDraft, cellEdits } = editing
  // Read once, when the chip is mounted; after that the copy changes through setSaved.
  const [saved, setSaved] = useState(() => loadTableViewPref(connectionId, fullName))
  const isSorted = sortBy.length > 0
  // Stands below the hook, which has to run on every render. An unsorted table still gets a chip
  // while a saved view exists, since that view could not be reset here otherwise.
  if (!isSorted && !saved) return null
  // A view saved without a limit matches on its sort alone. One saved with limit 100 no longer
  // matches when the page has 500, and saving is offered again.
  const isSaved = saved && areTableSortsEqual(sortBy, saved.sortBy) && (saved.limit ?? limit) === limit

  const forgetView = () => {
    clearTableViewPref(connectionId, fullName)
    setSaved(null)
  }

  const handleSaveTableView = () => {
    // The button reads "Reset Saved" in this case: saving an unsorted table means dropping its
    // saved view.
    if (!isSorted) {
      forgetView()
      return showToast(`Reset saved default view for ${fullName}`)
    }
    setSaved(saveTableViewPref(connectionId, fullName, { sortBy, limit }))
    const keys = sortBy.map(({ column, direction }) => `${column} ${direction}`).join(', ')
    showToast(`Saved default view for ${fullName} (${keys})`, 'success')
  }

  const handleClearSortAndSavedView = () => {
    // A draft is named before staged edits when both exist; with neither, this is false.
    const unsaved = hasDraft ? 'your draft new row' : cellEdits.length > 0 && 'staged edits'
    // Comes before any change, so a refusal leaves both the sort and the saved view as they were.
    if (unsaved) return showToast(`Save or discard ${unsaved} before clearing sort order`)
    forgetView()
    // An unsorted table has only its saved view to lose, so the store is not asked to sort again.
    if (isSorted) void useWorkbenchStore.getState().setGridSort([])
  }

  const keys = sortBy.map(({ column, direction }) => `${column} ${direction === 'DESC' ? '↓' : '↑'}`)
  return (
    <span
      className={cx(
        'flex h-5.5 min-w-0 max-w-fit flex-[20_1_9rem] items-center gap-1 rounded-full pr-0.5 pl-2.5 font-medium text-xs',
        toneLook[isSaved ? 'mint' : 'sky'],
      )}
    >
      <Truncate>{isSorted ? `Sort: ${keys.join(', ')}` : 'Unsorted'}</Truncate>
      <span className="ml-1 h-3 w-px shrink-0 bg-current/25" />
      {isSaved ? (
        <span
          title="This table automatically opens with this saved sort order"
          className="flex items-center gap-1 pl-1 font-semibold"
        >
          <Check className="size-3" />
          Saved
        </span>
      ) : (
        <button
          type="button"
          title="Save this sort order as the default view whenever this table opens"
          onClick={handleSaveTableView}
          className={cx(press, 'px-1.5 font-semibold')}
        >
          {isSorted ? 'Save View' : 'Reset Saved'}
        </button>
      )}
      <button
        type="button"
        aria-label="Clear table sort"
        title={saved ? 'Clear sort & saved default view' : 'Clear sort'}
        onClick={handleClearSortAndSavedView}
        className={cx(press, 'grid w-4.5 place-items-center')}
      >
        <X className="size-3" />
      </button>
    </span>
  )
}
