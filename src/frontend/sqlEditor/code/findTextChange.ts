/** The one stretch in which two texts differ: a cursor beside it stays where it is. */
export const findTextChange = (
  before: string,
  after: string,
): { from: number; to: number; insert: string } => {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before[from] === after[from]) from++
  let tail = 0
  while (tail < shorter - from && before[before.length - 1 - tail] === after[after.length - 1 - tail]) tail++
  return { from, to: before.length - tail, insert: after.slice(from, after.length - tail) }
}
