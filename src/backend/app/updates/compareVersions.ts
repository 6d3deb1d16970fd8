/** "v2026-12-12" and "2026.12.12" are the same numbers; a piece that begins with no digit counts as 0. */
export const parseVersionTuple = (raw: string): number[] => {
  const pieces = raw
    .trim()
    .replace(/^v/i, '')
    .split(/[.-]+/)
    .filter((piece) => piece !== '')
  return pieces.length > 0 ? pieces.map((piece) => Number.parseInt(piece, 10) || 0) : [0]
}

/** Positive when `latest` is the newer one. */
export const compareVersions = (current: string, latest: string): number => {
  const [old, young] = [parseVersionTuple(current), parseVersionTuple(latest)]
  for (let position = 0; position < Math.max(old.length, young.length); position++) {
    const difference = (young[position] ?? 0) - (old[position] ?? 0)
    if (difference !== 0) return difference
  }
  return 0
}
