import type { Page } from 'playwright-core'
import { expect } from 'vitest'

/** Something is unsaved, so the browser asks first. */
export const refuseToReload = async (page: Page): Promise<void> => {
  const asked: string[] = []
  page.once('dialog', async (dialog) => {
    asked.push(dialog.type())
    await dialog.dismiss()
  })
  await page.evaluate(() => location.reload())
  await expect.poll(() => asked).toEqual(['beforeunload'])
}
