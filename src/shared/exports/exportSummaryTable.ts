/** A visual's data as formatted texts. */
export interface ExportSummaryTable {
  title?: string
  headers: string[]
  /** Cells in the order of the headers. */
  rows: string[][]
  totalsRow?: string[]
  accentColor?: string
}
