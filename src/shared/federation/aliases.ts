const LONGEST_ALIAS = 64

/** A name that SQL takes without quotes: "Q4 Targets.xlsx" becomes "Q4_Targets". */
export const sanitizeFederationAlias = (name = ''): string => {
  const words = name
    .trim()
    .replace(/\.[a-z\d]{1,5}$/i, '')
    .match(/[a-z\d]+/gi)
  return (words?.join('_') ?? 'source').replace(/^\d/, 's_$&').slice(0, LONGEST_ALIAS)
}

export const isAliasTaken = (alias: string, taken: readonly { alias: string }[]): boolean =>
  taken.some((other) => other.alias.toLowerCase() === alias.toLowerCase())

export const buildUniqueAlias = (name: string, taken: readonly { alias: string }[]): string => {
  const base = sanitizeFederationAlias(name)
  let alias = base
  for (let number = 2; isAliasTaken(alias, taken); number += 1) {
    const suffix = `_${number}`
    alias = base.slice(0, LONGEST_ALIAS - suffix.length) + suffix
  }
  return alias
}
