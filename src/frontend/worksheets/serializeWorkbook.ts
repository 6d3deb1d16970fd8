import { makeCellKey } from '@/shared/worksheets/cellRange'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'

const SLICE_MS = 8

/** An object's JSON up to where the value of one more member begins. */
const openWith = (record: object, name: string): string => `${JSON.stringify(record).slice(0, -1)},"${name}":`

/** The JSON of its `WorkbookDocument`, encoded. In one go a large one would hold up frames and keys for a second. */
export const serializeWorkbook = async ({
  sheets,
  ...workbook
}: OpenWorkbook): Promise<Uint8Array<ArrayBuffer>[]> => {
  const encoder = new TextEncoder()
  const slices = []
  let text = `${openWith(workbook, 'sheets')}[`
  let sliceEnd = performance.now() + SLICE_MS
  for (const [index, { cells, ...sheet }] of sheets.entries()) {
    text += `${index > 0 ? ',' : ''}${openWith(sheet, 'cells')}{`
    let comma = ''
    for (const [row, cellsOfRow] of cells.entries()) {
      for (const [col, cell] of cellsOfRow.entries()) {
        if (!cell) continue
        text += `${comma}"${makeCellKey(row, col)}":${JSON.stringify(cell)}`
        comma = ','
      }
      if (performance.now() < sliceEnd) continue
      slices.push(encoder.encode(text))
      text = ''
      await new Promise((resume) => setTimeout(resume))
      sliceEnd = performance.now() + SLICE_MS
    }
    text += '}}'
  }
  return [...slices, encoder.encode(`${text}]}`)]
}
