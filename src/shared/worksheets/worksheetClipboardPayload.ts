/** A range of cells in the two forms that other spreadsheet programs read. */
export interface WorksheetClipboardPayload {
  html: string
  tsv: string
  rowCount: number
  colCount: number
  /** Rows at the end were left out to keep the payload small. */
  truncated: boolean
}
