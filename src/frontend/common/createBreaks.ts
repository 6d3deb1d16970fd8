const SLICE_MS = 8

/** For long work: awaited now and then, it lets frames and keys through when they are due. */
export const createBreaks = (): (() => Promise<void> | undefined) => {
  let sliceEnd = performance.now() + SLICE_MS
  return () => {
    if (performance.now() < sliceEnd) return undefined
    return new Promise((resume) =>
      setTimeout(() => {
        sliceEnd = performance.now() + SLICE_MS
        resume()
      }),
    )
  }
}

/** Runs a generator that yields wherever the work can pause. */
export const runWithBreaks = async <Result>(work: Generator<undefined, Result>): Promise<Result> => {
  const takeBreak = createBreaks()
  for (;;) {
    const step = work.next()
    if (step.done) return step.value
    const pause = takeBreak()
    if (pause) await pause
  }
}
