import type { Locator } from 'playwright-core'
import { expect } from 'vitest'

const FIRST_NAME = { position: { x: 40, y: 15 } }

/** Switches the first name of a chart's legend off or on, once it is drawn. */
export const switchFirstName = async (chart: Locator): Promise<void> => {
  const canvas = chart.locator('canvas').first()
  const pointAtName = async () => {
    await canvas.hover(FIRST_NAME)
    return canvas.evaluate((element) => getComputedStyle(element).cursor)
  }
  await expect.poll(pointAtName).toBe('pointer')
  await canvas.click(FIRST_NAME)
}
