/** A workbook as lists show it, without its cells. */
export interface WorksheetSummary {
  id: string
  connectionId: string
  name: string
  isDraft: boolean
  sheetCount: number
  totalPopulatedCells: number
  formulaCount: number
  sourceLabel?: string
  sourceRowCount?: number
  createdAt: string
  updatedAt: string
}
