export interface LocalForms {
  /** Stands between thousands. */
  group: string
  /** Matches whole numbers with marks between thousands, and captures the mark. */
  grouped: RegExp
  decimal: string
  /** Such as "dmy" for 31.12.2024. */
  dayOrder: string
}

/** Spaces, apostrophes and minus signs that look alike count as the same. */
export const evenSigns = (text: string): string =>
  text
    .replace(/[\u200E\u200F\u061C]/g, '')
    .replace(/\s/g, ' ')
    .replaceAll('’', "'")
    .replaceAll('\u2212', '-')

const EXAMPLE = 1234567.8

const findForms = (locale?: string): LocalForms => {
  const parts = new Intl.NumberFormat(locale).formatToParts(EXAMPLE)
  const money = new Intl.NumberFormat(locale, { style: 'currency', currency: 'EUR' }).formatToParts(EXAMPLE)
  // Austria has a space there, and a point in amounts of money.
  const marks = [...parts, ...money].filter(({ type }) => type === 'group').map(({ value }) => value)
  // India parts the higher digits by two.
  const size = parts.filter(({ type }) => type === 'integer')[1]?.value.length ?? 3
  return {
    group: marks[0] ?? '',
    // No group follows a zero: 0.125 is a fraction everywhere.
    grouped: new RegExp(`^[-+]?[1-9]\\d{0,2}([${evenSigns(marks.join(''))}])(?:\\d{${size},3}\\1)*\\d{3}$`),
    decimal: parts.find(({ type }) => type === 'decimal')?.value ?? '.',
    dayOrder: new Intl.DateTimeFormat(locale)
      .formatToParts()
      .map(({ type }) => (/^(year|month|day)$/.test(type) ? type.charAt(0) : ''))
      .join(''),
  }
}

const known = new Map<string | undefined, LocalForms>()

/** How numbers and days are written in this language, or in the window's. */
export const localForms = (locale?: string): LocalForms => {
  const forms = known.get(locale) ?? findForms(locale)
  known.set(locale, forms)
  return forms
}
