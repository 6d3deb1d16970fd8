/*
 * Switches between the sheets of a workbook and adds, renames, copies and deletes them. Changes to
 * the workbook's contents go through `mutateWorkbook`, which ends an open edit and records an undo
 * entry; returning undefined from the callback leaves the workbook as it is and gives false.
 * Showing another sheet is written straight to the store, so it can't be undone.
 */
import { generateId } from '@/frontend/worksheets/newWorkbook'
import { selectionAt } from '@/frontend/worksheets/session'
import { updateWorkbook } from '@/frontend/worksheets/worksheetStore'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { applyCompatibilityQuickFixes } from '@/shared/worksheets/compatibility'
import { blankSheet, type OpenSheet, type OpenWorkbook, withSheet } from '@/shared/worksheets/openWorkbook'
import { sanitizeSheetName } from '@/shared/worksheets/sheetNames'
import { rewriteAllSheetFormulas } from '@/shared/worksheets/structuralEdits'
import { mutateWorkbook, settledScene } from './mutateWorkbook'
import { findScene, findSheet, holdSelection } from './scene'

/** A formula that is being typed stays open, so that it can point at cells of the other sheet. */
export const selectSheet = (id: string, sheetId: string): void => {
  const editing = findScene(id)?.session.editing
  // Settling commits the edit, which also returns to the edited cell's sheet. The scene must
  // therefore be taken afterwards, and the comparison below is with the sheet shown by then.
  const scene = editing && isFormulaText(editing.draftText) ? findScene(id) : settledScene(id)
  const sheet = scene && findSheet(scene.workbook, sheetId)
  if (!scene || !sheet || sheet === scene.sheet) return
  // The selection is carried over but held to the new sheet: row 500 becomes row 99 if that has
  // 100 rows.
  updateWorkbook(id, {
    workbook: { ...scene.workbook, activeSheetId: sheetId },
    session: { ...scene.session, ...holdSelection(sheet, scene.session) },
  })
}

const freeName = (wanted: string, others: readonly OpenSheet[]): string =>
  sanitizeSheetName(
    wanted,
    others.map(({ name }) => name),
  )

/**
 * The new sheet comes last and is the one shown.
 */
const appended = (workbook: OpenWorkbook, sheet: OpenSheet): OpenWorkbook => ({
  ...workbook,
  sheets: [...workbook.sheets, sheet],
  activeSheetId: sheet.id,
})

export const addSheet = (id: string): boolean =>
  mutateWorkbook(id, 'Add sheet', ({ workbook }) => {
    // With three sheets the wanted name is Sheet4. It may be taken after a deletion, so the
    // existing names are passed along.
    const name = freeName(`Sheet${workbook.sheets.length + 1}`, workbook.sheets)
    return {
      workbook: appended(workbook, blankSheet(generateId('sheet'), name)),
      selection: selectionAt({ row: 0, col: 0 }),
    }
  })

export const renameSheet = (id: string, sheetId: string, wanted: string): boolean =>
  mutateWorkbook(id, `Rename sheet to "${wanted}"`, ({ workbook }) => {
    const sheet = findSheet(workbook, sheetId)
    // The sheet's own name is left out, or it would count as taken when only its capitals change.
    const newName = freeName(
      wanted,
      workbook.sheets.filter((other) => other !== sheet),
    )
    if (!sheet || newName === sheet.name) return
    // The sheet gets its name first; then the formulas of all sheets are rewritten from the old
    // name to the new one.
    const { sheets } = withSheet(workbook, { ...sheet, name: newName })
    const edit = { kind: 'rename_sheet', oldName: sheet.name, newName } as const
    return { workbook: { ...workbook, sheets: rewriteAllSheetFormulas(sheets, edit) } }
  })

export const duplicateSheet = (id: string, sheetId: string): boolean =>
  mutateWorkbook(id, 'Duplicate sheet', ({ workbook }) => {
    const sheet = findSheet(workbook, sheetId)
    if (!sheet) return
    const name = freeName(`${sheet.name} Copy`, workbook.sheets)
    // The copy shares its cells with the original until one of them is edited, so cells must be
    // replaced and not changed in place. Without the binding, it isn't a source sheet to refresh.
    return {
      workbook: appended(workbook, { ...sheet, id: generateId('sheet'), name, sourceBinding: undefined }),
    }
  })

export const deleteSheet = (id: string, sheetId: string): boolean =>
  mutateWorkbook(id, 'Delete sheet', ({ workbook, sheet: shown }) => {
    const at = workbook.sheets.findIndex((sheet) => sheet.id === sheetId)
    const sheets = workbook.sheets.toSpliced(at, 1)
    // Deleting the shown sheet shows its left neighbour: index 2 leads to index 1, and index 0 to
    // the sheet that moves up. Deleting the last remaining sheet leaves no `next` and is refused.
    // For an unknown id `toSpliced` drops the last sheet from its copy, which the check for a
    // negative index then discards.
    const next = shown.id === sheetId ? sheets[Math.max(0, at - 1)] : shown
    return at < 0 || !next ? undefined : { workbook: { ...workbook, sheets, activeSheetId: next.id } }
  })

/**
 * All fixes together make one undo entry.
 */
export const applyAllCompatibilityQuickFixes = (id: string): boolean =>
  mutateWorkbook(id, 'Apply formula compatibility fixes', ({ workbook }) => ({
    workbook: applyCompatibilityQuickFixes(workbook),
  }))
