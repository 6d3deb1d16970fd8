/** Sorts by ISO times, which compare as text. Records of the same time stay in order. */
export const newestFirst = <T>(records: T[], timeOf: (record: T) => string): T[] =>
  records.toSorted((a, b) => {
    const [timeA, timeB] = [timeOf(a), timeOf(b)]
    if (timeA === timeB) return 0
    return timeA < timeB ? 1 : -1
  })

/** Each time is just before the last, so that records saved together are listed in the order of their saving. */
export const countDownFromNow = (): (() => string) => {
  let time = Date.now()
  return () => new Date(time--).toISOString()
}
