import { createContext, type RefObject, use, useMemo } from 'react'
import { type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { findScene, type Scene } from './actions/scene'
import { useWorksheetStore } from './worksheetStore'

interface Worksheet {
  id: string
  /** Takes the keys of the grid, and is the editor in the cell. */
  cellField: RefObject<HTMLInputElement | null>
  formulaBarInputRef: RefObject<HTMLInputElement | null>
}

export const WorksheetContext = createContext<Worksheet | null>(null)

/** An edit is typed in the bar when it began or moved there, and while its own sheet is not shown. */
export const isEditInBar = ({ sheet, session: { editing } }: Scene): boolean =>
  editing !== null && (editing.source === 'formulaBar' || editing.editSheetId !== sheet.id)

/** The worksheet that a part of the view belongs to. */
export const useWorksheet = () => {
  const worksheet = use(WorksheetContext)
  if (!worksheet) throw new Error('This is a part of WorksheetView.')
  const { id, cellField, formulaBarInputRef } = worksheet
  /** Gives the keys back to the grid, or to the edit that is running. */
  const focusSheet = () => {
    const scene = findScene(id)
    const field = scene && isEditInBar(scene) ? formulaBarInputRef : cellField
    field.current?.focus({ preventScroll: true })
  }
  return { ...worksheet, focusSheet }
}

export const useScene = <Value>(select: (scene: Scene) => Value): Value => {
  const { id } = useWorksheet()
  return useWorksheetStore((state) => {
    const scene = findScene(id, state)
    // React takes the error for a change. Before it renders this part again, the view has removed it.
    if (!scene) throw new Error('The workbook is closed.')
    return select(scene)
  })
}

export const useSelectedRange = (): CellRange => {
  const anchor = useScene(({ session }) => session.anchor)
  const focus = useScene(({ session }) => session.focus)
  return useMemo(() => normalizeRange(anchor, focus), [anchor, focus])
}

/** For the presses on a bar of buttons: the keys stay with the sheet. */
export const keepFocus = (event: { preventDefault: () => void }): void => event.preventDefault()
