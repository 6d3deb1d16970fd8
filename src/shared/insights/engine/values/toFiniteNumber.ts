const readText = (text: string): number => {
  const digits = text.includes(',') ? text.replaceAll(',', '') : text
  const value = Number(digits)
  return value === 0 && digits.trim() === '' ? Number.NaN : value
}

/** Commas count as thousands separators. Null for whatever is no number, such as "5%" and `true`. */
export const toFiniteNumber = (value: unknown): number | null => {
  const number =
    typeof value === 'number'
      ? value
      : typeof value === 'string'
        ? readText(value)
        : typeof value === 'bigint'
          ? Number(value)
          : Number.NaN
  return Number.isFinite(number) ? number : null
}
