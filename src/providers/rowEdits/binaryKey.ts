/** Of binary values the results show only the length: by them no row is found again. */
export const explainBinaryKey = (column: string): string =>
  `The key column "${column}" is binary, so the row can't be found again. Change it with SQL.`
