import { useState } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useScene } from '@/frontend/worksheets/worksheetContext'
import type { PickerState } from './FormulaPickerPopover'

const FormulaPickerPopover = lazyPart(() => import('./FormulaPickerPopover'), 'FormulaPickerPopover')

/**
 * The picker's panel while it is open, and what the grid does with a click while a field waits for cells.
 * Search and builder outlast the panel.
 */
export const useFormulaPicker = () => {
  const isOpen = useScene(({ session }) => session.isFormulaPickerOpen)
  const [state, setState] = useState<PickerState>({ search: '', openCategories: ['Totals & Math'] })
  const change = (patch: Partial<PickerState>) => setState((old) => ({ ...old, ...patch }))
  const pick = (address: string) =>
    setState(({ builder, ...rest }) => ({
      ...rest,
      builder: builder && { ...builder, texts: builder.texts.with(builder.focusedField, address) },
    }))
  return {
    onPick: isOpen && state.builder?.texts.length ? pick : undefined,
    panel: isOpen && (
      <AwaitParts>
        <FormulaPickerPopover state={state} onChange={change} />
      </AwaitParts>
    ),
  }
}
