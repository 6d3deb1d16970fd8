/*
 * Runs sequences of host states through `planDrawing` and compares what each step draws. The
 * `revealed` of one plan goes into the next call, so a row checks a course of events and not a
 * single decision.
 */
import { expect, test } from 'vitest'
import { planDrawing, type Reveal } from './planDrawing'

const reveal = (
  animationEpoch: number | undefined,
  revealReady = true,
  suppressAnimation = false,
): Reveal => ({
  animationEpoch,
  revealReady,
  suppressAnimation,
})

test.each<[string, Reveal[], string[]]>([
  ['waits for its reveal', [reveal(1, false), reveal(1)], ['none', 'animated']],
  ['is drawn over itself within an epoch', [reveal(1), reveal(1)], ['animated', 'animated']],
  [
    'starts anew with an epoch',
    [reveal(1), reveal(2), reveal(2)],
    ['animated', 'clear animated', 'animated'],
  ],
  [
    'is cleared with an epoch that it waits for',
    [reveal(1), reveal(2, false), reveal(2, false), reveal(2)],
    ['animated', 'clear none', 'none', 'animated'],
  ],
  [
    'stands still unrevealed, and goes on from there',
    [reveal(2, false, true), reveal(2)],
    ['still', 'animated'],
  ],
])('a chart %s', (_, reveals, plans) => {
  // The first epoch counts as seen with nothing drawn, so no row can open with 'clear '.
  let revealed = { epoch: reveals[0]?.animationEpoch, isDrawn: false }
  const drawn = reveals.map((one) => {
    const plan = planDrawing(one, revealed)
    revealed = plan.revealed
    return `${plan.isClearedFirst ? 'clear ' : ''}${plan.drawing}`
  })
  expect(drawn).toEqual(plans)
})
