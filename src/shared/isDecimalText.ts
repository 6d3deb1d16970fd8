/** Decimal digits, perhaps with an exponent: no grouping, no hexadecimal. */
export const isDecimalText = (text: string): text is `${number}` =>
  /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(text)
