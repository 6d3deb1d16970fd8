/*
 * Offers the ways from a result grid into a worksheet: a plain button for the shown rows, and
 * beside it a menu with that same choice, a larger pull, the selected row and an empty worksheet.
 * Shown and selected rows are handed to the parent's callbacks, the pull goes through
 * worksheetHandOff, and the blank sheet is opened in the workbench store. While a pull runs,
 * isPulling marks the button as busy and disables the menu's trigger.
 */
import { ChevronDown, Plus, Sheet } from 'lucide-react'
import { useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { ButtonGroup } from '@/frontend/ui/ButtonGroup'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { findPullSource, pullIntoWorksheet } from './worksheetHandOff'

interface WorksheetButtonProps {
  /**
   * Zero disables the button and its twin in the menu, but not the pull, which looks for a source
   * of its own.
   */
  shownCount: number
  onOpenShown: () => void
  /** Absent without a selected row among the shown ones. */
  onOpenSelected: (() => void) | undefined
}

export const WorksheetButton = ({ shownCount, onOpenShown, onOpenSelected }: WorksheetButtonProps) => {
  const [isPulling, setIsPulling] = useState(false)
  const handlePull10kSqlInWorksheet = async () => {
    const source = findPullSource()
    // Without a source to pull from, the shown rows are opened instead, and the busy state is
    // never entered.
    if (!source) return onOpenShown()
    setIsPulling(true)
    await pullIntoWorksheet(source)
    setIsPulling(false)
  }
  return (
    <ButtonGroup>
      <Button
        size="small"
        variant="quiet"
        icon={Sheet}
        busy={isPulling}
        disabled={shownCount === 0}
        iconWhen="narrow"
        title="Open results in Worksheet (local sandbox copy with Refresh)"
        onClick={onOpenShown}
      >
        {isPulling ? 'Loading…' : 'Worksheet'}
      </Button>
      <Menu
        align="end"
        trigger={
          <IconButton
            size="narrow"
            icon={ChevronDown}
            label="Worksheet import options"
            disabled={isPulling}
          />
        }
        entries={[
          { kind: 'heading', label: 'Open in Worksheet (Sandbox)' },
          {
            label: `Current ${shownCount.toLocaleString()} rows`,
            tag: 'Instant',
            disabled: shownCount === 0,
            onSelect: onOpenShown,
          },
          { label: 'Pull up to 10,000 rows', tag: 'Read-only', onSelect: handlePull10kSqlInWorksheet },
          onOpenSelected && { label: 'Selected row only', tag: '1 row', onSelect: onOpenSelected },
          { kind: 'separator' },
          {
            label: 'New Blank Worksheet',
            icon: Plus,
            // The store is read at the click, so the button has no subscription that would render
            // it again.
            onSelect: () => useWorkbenchStore.getState().openBlankWorksheet(),
          },
        ]}
      />
    </ButtonGroup>
  )
}
