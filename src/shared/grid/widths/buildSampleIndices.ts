/** The rows to measure: three quarters from the start, the others spread over the rest. */
export const buildSampleIndices = (rowCount: number, sampleSize: number): number[] => {
  if (rowCount <= sampleSize) return Array.from({ length: rowCount }, (_, index) => index)
  const headCount = Math.max(1, Math.floor(0.75 * sampleSize))
  const tailCount = sampleSize - headCount
  const step = (rowCount - headCount) / tailCount
  return Array.from({ length: headCount + Math.max(0, tailCount) }, (_, index) =>
    index < headCount ? index : headCount + Math.floor((index - headCount) * step),
  )
}
