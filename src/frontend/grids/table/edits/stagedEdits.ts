import type { StagedCellEdit } from '@/frontend/state/workbench/tableGrid/tableGridSession'

type Edits = StagedCellEdit[]

const isSameCell = (a: StagedCellEdit, b: StagedCellEdit) =>
  a.rowIndex === b.rowIndex && a.column === b.column

const changesCell = ({ oldValue, newValue }: StagedCellEdit) => newValue !== oldValue

/**
 * A cell staged again keeps its place, and one set back to its loaded value is staged no more, unless another value
 * of it is being saved: then going back is a change too.
 */
export const withEdit = (staged: Edits, edit: StagedCellEdit, beingSaved: Edits): Edits => {
  const place = staged.findIndex((other) => isSameCell(other, edit))
  if (changesCell(edit) || beingSaved.some((other) => isSameCell(other, edit)))
    return place < 0 ? [...staged, edit] : staged.with(place, edit)
  return place < 0 ? staged : staged.toSpliced(place, 1)
}

/** What is left to save once some edits are in the database. */
export const editsAfterSave = (staged: Edits, saved: Edits): Edits =>
  staged
    .map((edit) => {
      const earlier = saved.find((other) => isSameCell(other, edit))
      return earlier ? { ...edit, oldValue: earlier.newValue } : edit
    })
    .filter(changesCell)

/** The cell and its new value, whatever place its row has by now. */
const identify = ({ primaryKey, column, newValue }: StagedCellEdit) =>
  JSON.stringify([primaryKey, column, newValue])

/** Those of the chosen edits that were neither saved, discarded nor typed over since. */
export const stillStaged = (staged: Edits, chosen: Edits): Edits => {
  const wanted = new Set(chosen.map(identify))
  return staged.filter((edit) => wanted.has(identify(edit)))
}
