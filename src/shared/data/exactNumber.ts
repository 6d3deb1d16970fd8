/** As many digits as a number keeps exactly. */
const EXACT_DIGITS = 15

/** The number of a decimal text such as -12.50; nothing where a number would lose digits of it. */
export const toExactNumber = (text: string): number | undefined => {
  const [, whole, fraction = ''] = /^-?(\d+)(?:\.(\d{1,300}))?$/.exec(text) ?? []
  if (whole === undefined) return undefined
  const digits = (whole + fraction.replace(/0+$/, '')).replace(/^0+/, '')
  return digits.length <= EXACT_DIGITS ? Number(text) : undefined
}
