/** Only dollars, because in other currencies' formats a comma may be the decimal mark. */
const DOLLARS = /^-?\$\d{1,3}(,\d{3})*\.\d\d$/

/** The number in PostgreSQL's text for money, such as "-$1,234.50". */
export const readDollars = (text: string): number | null =>
  DOLLARS.test(text) ? Number(text.replace(/[$,]/g, '')) : null
