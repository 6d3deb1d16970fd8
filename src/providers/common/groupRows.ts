import { groupBy } from '@/shared/groupBy'

/** The items that the rows of each group give, in the order of the rows. */
export const groupRows = <Row, Item>(
  rows: readonly Row[],
  getKey: (row: Row) => string,
  describe: (row: Row) => Item,
): Map<string, Item[]> =>
  new Map([...groupBy(rows, getKey)].map(([key, group]) => [key, group.map((row) => describe(row))]))
