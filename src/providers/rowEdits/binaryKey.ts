/** The results show only the length of a binary value, so it can't find its row again. */
export const explainBinaryKey = (column: string): string =>
  `The key column "${column}" is binary, so the row can't be found again. Change it with SQL.`
