/*
 * Checks the easing on worked values, then drives the frame loop with a hand-set clock and a queue
 * of frames, so no real time passes.
 */
import { expect, test } from 'vitest'
import { interpolateAnimatedNumber, startAnimatedNumberLoop } from './animatedNumber'

// Halfway, the eased share is 1 - 0.5 ** 3 = 0.875: -4 gives -3.5, which `Math.round` takes up to
// -3.
test.each([
  [100, 0.5, true, 88],
  [10, 0.5, false, 8.75],
  [-4, 0.5, true, -3],
  [0.3, 2, true, 0.3],
])('towards %d at %d, whole: %s', (to, progress, isWhole, value) => {
  expect(interpolateAnimatedNumber(0, to, progress, isWhole)).toBe(value)
})

const startCount = () => {
  const reported: number[] = []
  const frames: (() => void)[] = []
  let now = 0
  const cancel = startAnimatedNumberLoop({
    ...{ from: 0, to: 100, durationMs: 100, delayMs: 200, snapInteger: true },
    onUpdate: (value) => reported.push(value),
    requestFrame: (frame) => frames.push(frame),
    cancelFrame: () => {},
    getNow: () => now,
  })
  const frameAt = (time: number) => {
    now = time
    frames.shift()?.()
  }
  return { reported, frames, frameAt, cancel }
}

test('a count is silent during its delay, ends on its target and leaves no frame behind', () => {
  const { reported, frames, frameAt } = startCount()
  // The count starts at 200: 199 reports nothing, 250 is halfway, and 333 is past the end.
  for (const time of [199, 250, 333]) frameAt(time)
  expect(reported).toEqual([88, 100])
  expect(frames).toEqual([])
})

test('a frame that comes after the count was cancelled reports nothing', () => {
  const { reported, frameAt, cancel } = startCount()
  cancel()
  // The frame is still queued, since `cancelFrame` does nothing here.
  frameAt(250)
  expect(reported).toEqual([])
})
