import { type Browser, chromium } from 'playwright-core'
import { afterAll, beforeAll } from 'vitest'

/** A headless browser for the tests of one file. */
export const shareBrowser = (): (() => Browser) => {
  let browser: Browser
  beforeAll(async () => {
    browser = await chromium.launch({ executablePath: process.env.TESSAREL_BROWSER })
  })
  afterAll(() => browser?.close())
  return () => browser
}
