export const NUMBER_FORMATS = [
  'general',
  'number',
  'integer',
  'currency',
  'percent',
  'date_short',
  'date_medium',
  'text',
] as const

export type NumberFormat = (typeof NUMBER_FORMATS)[number]

export const CELL_ALIGNS = ['left', 'center', 'right'] as const

export type CellAlign = (typeof CELL_ALIGNS)[number]

export const FILL_TOKENS = ['none', 'subtle', 'accent-soft', 'mint', 'sky', 'amber', 'rose'] as const

export type FillToken = (typeof FILL_TOKENS)[number]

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
