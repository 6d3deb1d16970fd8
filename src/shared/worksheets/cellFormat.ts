export type NumberFormat =
  'general' | 'number' | 'integer' | 'currency' | 'percent' | 'date_short' | 'date_medium' | 'text'

export type CellAlign = 'left' | 'center' | 'right'

export type FillToken = 'none' | 'subtle' | 'accent-soft' | 'mint' | 'sky' | 'amber' | 'rose'

export interface CellFormat {
  /** Absent: "general" for a number, "date_short" for a date. */
  numberFormat?: NumberFormat
  /** 0 to 6; absent: the number format's own default. */
  decimals?: number
  bold?: boolean
  italic?: boolean
  align?: CellAlign
  fillToken?: FillToken
  /** A spreadsheet format code. The XLSX export writes it in place of `numberFormat`. */
  customNumFmt?: string
}
