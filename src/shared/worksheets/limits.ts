export const WORKSHEET_SCHEMA_VERSION = 1

export const WORKSHEET_HARD_ROW_CAP = 50_000
export const WORKSHEET_MAX_COL_COUNT = 200
/** Populated cells of all sheets of a workbook. */
export const WORKSHEET_HARD_CELL_CAP = 500_000
export const WORKSHEET_SOFT_ROW_WARNING = 25_000

export const WORKSHEET_DEFAULT_ROW_COUNT = 100
export const WORKSHEET_DEFAULT_COL_COUNT = 26

export const WORKSHEET_CLIPBOARD_MAX_ROWS = 5_000
export const WORKSHEET_CLIPBOARD_MAX_CELLS = 50_000

/** The last column (XFD) and row that a formula may name, both from 0: far beyond what a sheet holds. */
export const MAX_EXCEL_COL = 16_383
export const MAX_EXCEL_ROW = 1_048_575

/** How many rows of a source fit under their header in a workbook that can still be saved. */
export const maxSourceRows = (columnCount: number): number =>
  Math.min(WORKSHEET_HARD_ROW_CAP, Math.floor(WORKSHEET_HARD_CELL_CAP / Math.max(1, columnCount))) - 1

/** The characters of one cell in a workbook file. */
export const MAX_EXCEL_CELL_LENGTH = 32_767

/** The characters of a formula in a workbook file, and of one text inside it. */
export const MAX_EXCEL_FORMULA_LENGTH = 8_192
export const MAX_EXCEL_FORMULA_TEXT_LENGTH = 255

/** In pixels. */
export const WORKSHEET_MAX_COL_WIDTH = 480
