/** A number as SQL writes it: no grouping, no hexadecimal. */
export const isValidNumericParameterInput = (raw: string): boolean =>
  /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(raw.trim())
