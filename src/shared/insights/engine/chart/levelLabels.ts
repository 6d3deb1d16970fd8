/** Joins the levels of a hierarchy into one category. */
export const LEVEL_SEPARATOR = ' › '

/** Each parent's name at the middle one of its neighbouring children, and nothing at the others. */
export const placeParentLabels = (tuples: string[][]): string[] => {
  const parents = tuples.map((labels) => labels.slice(0, -1).join(LEVEL_SEPARATOR))
  const placed = parents.map(() => '')
  let first = 0
  parents.forEach((parent, index) => {
    if (parent === parents[index + 1]) return
    placed[Math.floor((first + index) / 2)] = parent
    first = index + 1
  })
  return placed
}
