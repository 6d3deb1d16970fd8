/** What stands between thousands and before decimals where numbers are written like this. */
export const numberSigns = (locale?: string) => {
  const parts = new Intl.NumberFormat(locale).formatToParts(1234567.8)
  const signOf = (type: 'group' | 'decimal') => parts.find((part) => part.type === type)?.value ?? ''
  return { group: signOf('group'), decimal: signOf('decimal') }
}
