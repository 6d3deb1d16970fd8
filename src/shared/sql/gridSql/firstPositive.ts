/** The smallest of some indices, where -1 stands for none. */
export const firstPositive = (...indices: number[]): number => {
  const found = indices.filter((index) => index >= 0)
  return found.length === 0 ? -1 : Math.min(...found)
}
