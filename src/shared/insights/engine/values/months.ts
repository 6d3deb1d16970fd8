export const MONTH_SHORT_NAMES = [
  'Jan',
  'Feb',
  'Mar',
  'Apr',
  'May',
  'Jun',
  'Jul',
  'Aug',
  'Sep',
  'Oct',
  'Nov',
  'Dec',
] as const

/** 1 to 12, by the name in lower case. */
export const MONTH_INDEX_BY_SHORT: ReadonlyMap<string, number> = new Map(
  MONTH_SHORT_NAMES.map((name, index) => [name.toLowerCase(), index + 1]),
)
