/** The items that the rows of each group give, in the order of the rows. */
export const groupRows = <Row, Item>(
  rows: readonly Row[],
  getKey: (row: Row) => string,
  describe: (row: Row) => Item,
): Map<string, Item[]> => {
  const groups = new Map<string, Item[]>()
  for (const row of rows) {
    const key = getKey(row)
    const group = groups.get(key)
    if (group) group.push(describe(row))
    else groups.set(key, [describe(row)])
  }
  return groups
}
