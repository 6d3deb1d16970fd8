/*
 * Pairs a button that opens the shown rows in a worksheet with a menu of the other ways to fill
 * one: more rows fetched first, the selected row, or a blank sheet. The callers supply the
 * actions, except for the blank sheet, which goes straight to the workbench store. While a pull
 * runs, the main button is busy and the menu can't be opened, so no second pull starts from here.
 */
import { ChevronDown, Plus, Sheet } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { ButtonGroup } from '@/frontend/ui/ButtonGroup'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'

interface WorksheetButtonProps extends Pick<ComponentProps<typeof Button>, 'title' | 'iconWhen'> {
  /**
   * At 0 both ways to open the shown rows are disabled, while pulling and the blank worksheet stay
   * available.
   */
  shownCount: number
  onOpenShown: () => void
  /** Fetches more rows than the grid has. */
  onPull: () => Promise<void>
  /** Absent without a selected row among the shown ones. */
  onOpenSelected: (() => void) | undefined
}

export const WorksheetButton = ({
  shownCount,
  onOpenShown,
  onPull,
  onOpenSelected,
  ...look
}: WorksheetButtonProps) => {
  const [isPulling, setIsPulling] = useState(false)
  const pull = async () => {
    setIsPulling(true)
    await onPull()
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
        onClick={onOpenShown}
        {...look}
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
          { label: 'Pull up to 10,000 rows', tag: 'Read-only', onSelect: pull },
          onOpenSelected && { label: 'Selected row only', tag: '1 row', onSelect: onOpenSelected },
          { kind: 'separator' },
          {
            label: 'New Blank Worksheet',
            icon: Plus,
            // Reads the store at the click instead of subscribing, so changes in the workbench
            // don't draw the button again.
            onSelect: () => useWorkbenchStore.getState().openBlankWorksheet(),
          },
        ]}
      />
    </ButtonGroup>
  )
}
