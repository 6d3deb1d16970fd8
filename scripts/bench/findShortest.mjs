/**
 * The shortest of seven tries, in milliseconds.
 * @param {() => Promise<number> | number} measure
 */
export const findShortest = async (measure) => {
  const times = []
  for (let i = 0; i < 7; i++) times.push(await measure())
  return Math.min(...times)
}
