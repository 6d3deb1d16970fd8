import { createBreaks } from '@/frontend/common/createBreaks'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { Written } from '@/shared/writtenJson'

/** An object's JSON, left open so that the value of one more member can follow. */
const openWith = (record: object, name: string): string => `${JSON.stringify(record).slice(0, -1)},"${name}":`

/** With pauses: a large workbook would block the page for a second. */
export const serializeWorkbook = async ({
  sheets,
  ...workbook
}: OpenWorkbook): Promise<Written<WorkbookDocument>> => {
  const encoder = new TextEncoder()
  const slices = []
  let text = `${openWith(workbook, 'sheets')}[`
  const takeBreak = createBreaks()
  for (const [index, { cells, ...sheet }] of sheets.entries()) {
    text += `${index > 0 ? ',' : ''}${openWith(sheet, 'cells')}{`
    let comma = ''
    for (const [row, cellsOfRow] of cells.entries()) {
      for (const [col, cell] of cellsOfRow.entries()) {
        if (!cell) continue
        text += `${comma}"${makeCellKey(row, col)}":${JSON.stringify(cell)}`
        comma = ','
      }
      const pause = takeBreak()
      if (!pause) continue
      slices.push(encoder.encode(text))
      text = ''
      await pause
    }
    text += '}}'
  }
  return [...slices, encoder.encode(`${text}]}`)]
}
