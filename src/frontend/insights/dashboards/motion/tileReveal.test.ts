/*
 * Checks the two pure functions behind a tile's entrance: how long it waits, and whether it is
 * shown and animated.
 */
import { expect, test } from 'vitest'
import { computeTileStaggerDelay, resolveTileRevealState } from './tileReveal'

test('tiles in sight follow one another, up to a limit; one seen late comes at once', () => {
  // At 449 ms the stagger still applies: 8 * 45 is exactly the cap of 360, and 11 * 45 = 495 is
  // cut down to it.
  expect([0, 1, 8, 11].map((index) => computeTileStaggerDelay(index, 449))).toEqual([0, 45, 360, 360])
  expect(computeTileStaggerDelay(11, 450)).toBe(40)
})

/**
 * This base case animates, as its sighting belongs to the current epoch 2 and the suppressed epoch
 * is an older one.
 */
const seen = {
  animationEpoch: 2,
  animationsActiveForEpoch: true,
  sighting: { epoch: 2, delayMs: 90 },
  suppressedEpoch: 1,
  isDataReady: true,
}

test.each([
  ['seen and loaded', {}, true, true],
  ['still loading', { isDataReady: false }, false, false],
  ['seen only before the replay', { sighting: { epoch: 1, delayMs: 90 } }, false, false],
  ['moved during this entrance', { suppressedEpoch: 2 }, true, false],
  ['unseen on a still dashboard', { animationsActiveForEpoch: false, sighting: undefined }, true, false],
])('a tile that is %s', (_, change, isRevealed, shouldAnimate) => {
  expect(resolveTileRevealState({ ...seen, ...change })).toEqual({
    isRevealed,
    shouldAnimate,
    delayMs: shouldAnimate ? 90 : 0,
  })
})
