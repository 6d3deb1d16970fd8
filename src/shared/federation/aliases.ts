/**
 * Turns names into table aliases that are unique regardless of case, and checks aliases that were
 * typed. Both share one length limit.
 */
const LONGEST_ALIAS = 64
const ALIAS_PATTERN = new RegExp(`^[a-z_]\\w{0,${LONGEST_ALIAS - 1}}$`, 'i')

/** A name that SQL takes without quotes: "Q4 Targets.xlsx" becomes "Q4_Targets". */
export const sanitizeFederationAlias = (name = ''): string => {
  // Only the last extension goes, so "archive.tar.gz" keeps "tar". Without a Latin letter or digit
  // there is no match, hence "source".
  const words = name
    .trim()
    .replace(/\.[a-z\d]{1,5}$/i, '')
    .match(/[a-z\d]+/gi)
  // The prefix comes before the cut, so it counts towards the 64.
  return (words?.join('_') ?? 'source').replace(/^\d/, 's_$&').slice(0, LONGEST_ALIAS)
}

export const isAliasTaken = (alias: string, taken: readonly { alias: string }[]): boolean =>
  taken.some((other) => other.alias.toLowerCase() === alias.toLowerCase())

export const buildUniqueAlias = (name: string, taken: readonly { alias: string }[]): string => {
  const base = sanitizeFederationAlias(name)
  let alias = base
  for (let number = 2; isAliasTaken(alias, taken); number += 1) {
    const suffix = `_${number}`
    // Shortens the base, not the suffix: cutting the number off a 64-character base would repeat
    // the same alias forever.
    alias = base.slice(0, LONGEST_ALIAS - suffix.length) + suffix
  }
  return alias
}

/** What is wrong with an alias that the user has typed. */
export const findAliasError = (alias: string, taken: readonly { alias: string }[]): string | undefined => {
  if (!alias) return 'Enter a DuckDB table alias.'
  if (!ALIAS_PATTERN.test(alias)) {
    return 'Alias must start with a letter or underscore and contain only letters, digits, and underscores (max 64 chars).'
  }
  return isAliasTaken(alias, taken) ? `Alias "${alias}" is already staged in this session.` : undefined
}
