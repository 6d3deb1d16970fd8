import type { NumberFormat } from '@/shared/worksheets/cellFormat'
import { parseRawInputToScalar } from '@/shared/worksheets/cellInput'
import type { CellCoord } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import { getSheetPopulatedBounds, type OpenSheet } from '@/shared/worksheets/openWorkbook'
import { coordToA1, formatRangeRef, parseCellPart } from '@/shared/worksheets/references'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import type { CatalogEntry } from './formulaCatalog'
import type { ModelingRecipe } from './modelingRecipes'

export type FormulaTemplate = CatalogEntry | ModelingRecipe

/** A function or recipe whose fields are being filled in. */
export interface FormulaBuilder {
  template: FormulaTemplate
  /** One for each field. */
  texts: readonly string[]
  /** The field that takes the cells picked on the grid. */
  focusedField: number
  fillsDown: boolean
  appliesFormat: boolean
  asPercent: boolean
}

const HEADER_COLUMNS_SEARCHED = 40

const shownAt = (sheet: OpenSheet, row: number, col: number) =>
  getCellDisplayScalar(cellAt(sheet.cells, row, col))

/** The rows of data below a cell; the totals row is none of them. */
export const availableFillRows = (sheet: OpenSheet, { row }: CellCoord): number => {
  const { sourceBinding, totalsRowIndex = -1 } = sheet
  const lastOwnRow = totalsRowIndex >= row ? totalsRowIndex - 1 : getSheetPopulatedBounds(sheet)?.endRow
  return Math.max(0, (sourceBinding?.endRow ?? lastOwnRow ?? row) - row)
}

/** The numbers above the cell, else the first column of numbers, else the column to its left. */
const inferDefaultRangeForFn = (sheet: OpenSheet, { row, col }: CellCoord): string => {
  const bounds = getSheetPopulatedBounds(sheet)
  if (!bounds) return 'A2:A10'
  const column = (at: number, startRow: number, endRow: number) =>
    formatRangeRef({ startRow, endRow, startCol: at, endCol: at })
  const belowHeader = sheet.sourceBinding?.hasHeaderRow ? sheet.sourceBinding.startRow + 1 : undefined
  if (shownAt(sheet, row - 1, col).kind === 'number')
    return column(col, Math.min(belowHeader ?? bounds.startRow, row - 1), row - 1)

  const firstRow = belowHeader ?? 0
  const numeric =
    sheet.cells[firstRow]?.findIndex((cell) => getCellDisplayScalar(cell).kind === 'number') ?? -1
  return column(numeric >= 0 ? numeric : Math.max(0, col - 1), firstRow, Math.max(firstRow, bounds.endRow))
}

const detectHeaderColByHint = (sheet: OpenSheet, hint: string | undefined): number | undefined => {
  for (let col = 0; hint && col < Math.min(sheet.colCount, HEADER_COLUMNS_SEARCHED); col++) {
    const header = shownAt(sheet, sheet.sourceBinding?.startRow ?? 0, col)
    if (header.kind === 'string' && header.value.toLowerCase().includes(hint)) return col
  }
  return undefined
}

const proposedTexts = (template: FormulaTemplate, sheet: OpenSheet, cell: CellCoord): string[] => {
  const inOwnRow = (col: number) => coordToA1(cell.row, Math.max(0, col))
  if (template.kind === 'recipe') {
    // Fields that look for the same column get the same one, also when no header names it.
    const sought = template.args.map(({ defaultColHint, key }) => defaultColHint ?? key)
    const different = [...new Set(sought)]
    const numbers = [...Array(cell.col).keys()].filter(
      (col) => shownAt(sheet, cell.row, col).kind === 'number',
    )
    return template.args.map(({ defaultColHint }, index) => {
      const fromEnd = different.indexOf(sought[index] ?? '') - different.length
      return inOwnRow(
        detectHeaderColByHint(sheet, defaultColHint) ?? numbers.at(fromEnd) ?? cell.col + fromEnd,
      )
    })
  }
  const takesRange = template.category === 'Totals & Math' && !['ROUND', 'ABS'].includes(template.name)
  const first = takesRange ? inferDefaultRangeForFn(sheet, cell) : inOwnRow(cell.col - 1)
  return template.args.map((_, index) => (index === 0 ? first : ''))
}

/** For a formula in this cell, with the references that the sheet suggests. */
export const openBuilder = (
  template: FormulaTemplate,
  sheet: OpenSheet,
  cell: CellCoord,
): FormulaBuilder => ({
  template,
  texts: proposedTexts(template, sheet, cell),
  focusedField: 0,
  fillsDown: template.kind === 'recipe' && availableFillRows(sheet, cell) > 0,
  appliesFormat: template.kind === 'recipe',
  asPercent: false,
})

/** What a person types as a number or a day, as formulas write it. Here C$2 is a cell, not money. */
const inFormula = (text: string): string => {
  if (parseCellPart(text)) return text.trim()
  const { scalar } = parseRawInputToScalar(text)
  if (scalar.kind === 'date') return `DATE(${scalar.iso.split('-').map(Number).join(', ')})`
  return scalar.kind === 'number' ? String(scalar.value) : text.trim()
}

/** Leaves out a function's empty fields at the end. Those between filled ones keep their place. */
export const builtFormula = ({ template, texts, asPercent }: FormulaBuilder): string => {
  const args = texts.map(inFormula)
  if (template.kind === 'recipe')
    return template.buildFormula(
      args.map((text) => text || undefined),
      asPercent,
    )
  return `=${template.name}(${args.slice(0, args.findLastIndex(Boolean) + 1).join(', ')})`
}

/** The format that suits the result, whether or not it is to be applied. */
export const suitedFormat = ({ template, asPercent }: FormulaBuilder): NumberFormat | undefined => {
  if (template.kind === 'function') return undefined
  return asPercent ? 'percent' : template.numberFormat
}
