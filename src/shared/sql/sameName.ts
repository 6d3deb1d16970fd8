/** Names compare without regard to letter case. */
export const sameName = (one: string | undefined, other: string): boolean =>
  one?.length === other.length && one.toLowerCase() === other.toLowerCase()
