/**
 * Holds the curated swatches of the colour picker and works out which one a key moves to. Each
 * tone is a row with one colour for each hue, and the rows are joined in order, so an index gives
 * both row and column.
 */
export interface Swatch {
  hex: string
  name: string
}

/**
 * The tone rows and the picker's grid class have eight columns too and must change with it.
 */
export const GRID_COLUMNS = 8

const HUES = ['Slate', 'Blue', 'Teal', 'Green', 'Amber', 'Orange', 'Rose', 'Violet']

const TONES = {
  Vivid: ['#64748B', '#2563EB', '#0D9488', '#16A34A', '#D97706', '#EA580C', '#E11D48', '#7C3AED'],
  Rich: ['#475569', '#1D4ED8', '#0F766E', '#15803D', '#B45309', '#C2410C', '#BE123C', '#6D28D9'],
  Soft: ['#94A3B8', '#60A5FA', '#2DD4BF', '#4ADE80', '#FBBF24', '#FB923C', '#FB7185', '#A78BFA'],
  Deep: ['#1E293B', '#1E3A8A', '#115E59', '#14532D', '#78350F', '#9A3412', '#881337', '#4C1D95'],
}

export const COLOR_PICKER_SWATCHES: Swatch[] = Object.entries(TONES).flatMap(([tone, row]) =>
  row.map((hex, column) => ({ hex, name: `${tone} ${HUES[column]}` })),
)

/** The swatch that a key moves to, wrapping at the edges of full rows. Undefined for other keys. */
export const findNextSwatch = (key: string, index: number, count: number): number | undefined => {
  const column = index % GRID_COLUMNS
  const step = {
    ArrowRight: 1,
    ArrowLeft: -1,
    ArrowDown: GRID_COLUMNS,
    ArrowUp: -GRID_COLUMNS,
    Home: -column,
    End: GRID_COLUMNS - 1 - column,
  }[key]
  // Adding count keeps the remainder from being negative: of 40 swatches, ArrowUp from 3 gives (3
  // - 8 + 40) % 40 = 35, the same column in the last row.
  return step === undefined ? undefined : (index + step + count) % count
}
