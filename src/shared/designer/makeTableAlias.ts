const splitName = (tableName: string): string[] =>
  tableName
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .split(/[^A-Za-z0-9]+/)
    .filter(Boolean)

/** A short name for a new card: the initials of "OrderItems", the first letters of "Customers", else numbered. */
export const makeTableAlias = (tableName: string, taken: string[]): string => {
  const parts = splitName(tableName)
  const [only = ''] = parts.length === 1 ? parts : []
  const initials = parts.slice(0, 3).map((part) => part.charAt(0).toLowerCase())
  const base = initials.join('') || 't'
  const candidates = only.length > 1 ? [base, only.slice(0, 2).toLowerCase()] : [base]
  const free = candidates.find((alias) => !taken.includes(alias))
  if (free) return free
  let number = 2
  while (taken.includes(base + number)) number += 1
  return base + number
}
