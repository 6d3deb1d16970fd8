/** The results show only the length of a binary value, so it can't find its row again. */
export const explainBinaryKey = (column: string): string =>
  `The key column "${column}" is binary, so the row can't be found again. Change it with SQL.`

/** Such a text gets here when somebody copies a binary cell into another one. */
export const explainBinaryValue = (column: string): string =>
  `A binary value can't be copied into "${column}": the results show only its length. Write it with SQL.`
