/*
 * Renders the one row that stands in for the items of an open section that has none. firstStep
 * looks up a label and an action by section and by the user's capabilities. Where it finds them
 * the row is a clickable ListRow, and otherwise it is a line of plain text.
 */
import { Plus } from 'lucide-react'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { handleNewSavedQueryAction } from '@/frontend/state/items/newQuery'
import { openNewInsight } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ListRow } from '@/frontend/ui/ListRow'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'

interface FirstStep {
  label: string
  run: () => void
}

/**
 * Undefined means that there is nothing to offer, and EmptySection then falls back to its text.
 */
const firstStep = (section: SectionKey, capabilities: RoleCapabilities): FirstStep | undefined => {
  const { openBlankWorksheet, openConnectModal } = useWorkbenchStore.getState()
  const { showSqlEditor, showBrackwell } = capabilities
  switch (section) {
    case 'insights':
      return { label: 'Create first insight', run: () => openNewInsight('bar') }
    case 'worksheets':
      return { label: 'Create first worksheet', run: () => openBlankWorksheet() }
    case 'savedQueries':
      // Either capability is enough to offer the step, and the SQL wording wins when both are on.
      // With showBrackwell alone the label is "Create visual query"; with neither, the section
      // gets plain text.
      return showSqlEditor || showBrackwell
        ? { label: showSqlEditor ? 'Create query' : 'Create visual query', run: handleNewSavedQueryAction }
        : undefined
    case 'localFiles':
      return { label: 'Add .xlsx, .csv, or .accdb…', run: () => openConnectModal('excel') }
    default:
      return undefined
  }
}

/** What an open section says when it holds nothing: the first step where there is one. */
export const EmptySection = ({ section }: { section: SectionKey }) => {
  const step = firstStep(section, useCapabilities())
  if (step) {
    return (
      <ListRow icon={Plus} onClick={step.run}>
        {step.label}
      </ListRow>
    )
  }
  return (
    <p
      // The arrow keys stop here, so that the text is read out.
      data-roving="0"
      tabIndex={-1}
      className="truncate rounded-md px-2.5 text-muted text-xs leading-6.5 -outline-offset-2"
    >
      {section === 'favorites'
        ? 'Right-click any item to add to Favorites'
        : `No ${getSectionLabel(section).toLowerCase()}`}
    </p>
  )
}
