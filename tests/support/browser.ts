import { type Browser, chromium, type Page } from 'playwright-core'
import { test } from 'vitest'

/** A headless browser, which ends with the worker that runs several test files one after the other. */
export const browserTest = test.extend(
  'browser',
  { scope: 'worker' },
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern what a fixture needs
  async ({}, { onCleanup }) => {
    const browser = await chromium.launch({
      executablePath: process.env.TESSAREL_BROWSER,
      // Street maps need WebGL, also where there is no graphics card.
      args: ['--enable-unsafe-swiftshader'],
    })
    onCleanup(() => browser.close())
    return browser
  },
)

export const shareBrowser = (): (() => Browser) => {
  let shared: Browser
  browserTest.beforeAll(({ browser }) => {
    shared = browser
  })
  return () => shared
}

/** Whenever the page loads without a record of its own, the welcome is done and the checklist dismissed. */
export const skipOnboarding = (page: Page) =>
  page.addInitScript(() => {
    if (location.protocol !== 'http:') return
    localStorage['vorlund.onboarding.v1'] ??= '{"welcomeCompleted":true,"checklistDismissed":true}'
  })
