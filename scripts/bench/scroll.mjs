import { findShortest } from './findShortest.mjs'

/**
 * The longest of fifty frames for each step, from the screen's refresh until the page has drawn. From refresh to
 * refresh, a frame of 18 ms and one of 32 would both read as 33.
 * @param {any} element
 * @param {number[][]} steps
 */
const scroll = async (element, steps) => {
  const page = /** @type {any} */ (globalThis)
  const drawFrame = () =>
    new Promise((resolve) => {
      page.requestAnimationFrame((/** @type {number} */ refresh) => {
        // A message arrives when the frame is done.
        const { port1, port2 } = new page.MessageChannel()
        port1.onmessage = () => resolve(performance.now() - refresh)
        port2.postMessage(null)
      })
    })
  element.scrollTo(0, 0)
  await drawFrame()
  let longest = 0
  for (const [x, y] of steps) {
    for (let frame = 0; frame < 50; frame++) {
      element.scrollBy(x, y)
      longest = Math.max(longest, await drawFrame())
    }
  }
  return longest
}

/**
 * The longest frame while an element is scrolled by the given pixels across and down. The machine halts now and then,
 * but a frame that takes long by our doing does so each time.
 * @param {import('playwright-core').Locator} element
 * @param {number[][]} steps
 */
export const findLongestFrame = (element, steps) => findShortest(() => element.evaluate(scroll, steps))

/** Three rows, a page and 300 rows at a time, and sideways. */
export const GRID_STEPS = [
  [0, 93],
  [0, 800],
  [0, 9300],
  [40, 0],
]
