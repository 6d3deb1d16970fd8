/*
 * Shows a start button or a cancel button for the shown SQL tab, as useLastingRun decides. Both
 * prevent the default of a mouse press, so a click does not take the focus from the editor.
 */
import { Play, Square } from 'lucide-react'
import { useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { shortcutText } from '@/frontend/ui/shortcut'
import { tinted } from '@/frontend/ui/tinted'
import { runShownSql } from './runShownSql'
import { useEditorSelection } from './useEditorSelection'
import { useLastingRun } from './useLastingRun'
import { useShownSqlTab } from './useShownSqlTab'

/**
 * Made once, outside the components: a new component type on each render would make React mount
 * the icon anew.
 */
const CancelIcon = tinted(Square, 'fill-current')

const StartButton = () => {
  // A selection of blanks alone counts as none.
  const hasSelection = useEditorSelection(({ text }) => text.trim() !== '')
  const hint = hasSelection
    ? 'Run only the highlighted SQL selection'
    : `Run SQL query (${shortcutText('CmdOrCtrl+Enter')} or F5)`
  return (
    <Tooltip text={hint} side="bottom">
      <Button
        variant="primary"
        icon={Play}
        shortcut="CmdOrCtrl+Enter"
        data-once
        className={cx('[&>kbd]:@max-xl:hidden', hasSelection && 'ring-2 ring-accent/30')}
        // The highlighted text stays highlighted, and is what runs.
        onMouseDown={(event) => event.preventDefault()}
        onClick={runShownSql}
      >
        {hasSelection ? 'Run Selection' : 'Run'}
      </Button>
    </Tooltip>
  )
}

const CancelButton = () => {
  const tabId = useShownSqlTab(({ id }) => id)
  const queryId = useShownSqlTab(({ lastQueryId }) => lastQueryId)
  // Keeps the id of the cancelled query instead of a plain flag: once the tab's lastQueryId is
  // another, the two differ and the button is no longer busy.
  const [cancelled, setCancelled] = useState<string>()
  return (
    <Button
      icon={CancelIcon}
      busy={queryId === cancelled}
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => {
        // Set before the call, so the button looks busy at once.
        setCancelled(queryId)
        void useWorkbenchStore.getState().cancelSqlInTab(tabId)
      }}
    >
      Cancel
    </Button>
  )
}

/** Starts the shown text, and stops it while it runs. */
export const RunButton = () => (useLastingRun() ? <CancelButton /> : <StartButton />)
