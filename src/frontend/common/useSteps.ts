import { useEffect, useMemo, useRef, useState } from 'react'
import { createBreaks } from './createBreaks'

/** Work may hold up the frame that asks for it for so long. */
const AT_ONCE_MS = 20

const tryAtOnce = <Result>(work: Generator<undefined, Result>): { result: Result } | undefined => {
  const end = performance.now() + AT_ONCE_MS
  while (performance.now() < end) {
    const step = work.next()
    if (step.done) return { result: step.value }
  }
  return undefined
}

/**
 * The result of work that can pause. Short work is done at once, long work between frames: until then this is the result
 * of the work before, or undefined. `begin` stands for its work, so it must stay the same while that does.
 */
export const useSteps = <Result>(begin: () => Generator<undefined, Result>): Result | undefined => {
  const atOnce = useMemo(() => tryAtOnce(begin()), [begin])
  const before = useRef<Result>(undefined)
  const [, showLate] = useState<Result>()
  useEffect(() => {
    if (atOnce) {
      before.current = atOnce.result
      return
    }
    let isWanted = true
    const finish = async () => {
      const takeBreak = createBreaks()
      const work = begin()
      for (;;) {
        const step = work.next()
        if (step.done) {
          before.current = step.value
          return showLate(step.value)
        }
        await takeBreak()
        if (!isWanted) return
      }
    }
    finish().catch((error) =>
      showLate(() => {
        throw error
      }),
    )
    return () => {
      isWanted = false
    }
  }, [begin, atOnce])
  return atOnce ? atOnce.result : before.current
}
