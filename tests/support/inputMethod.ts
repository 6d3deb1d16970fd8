import type { Page } from 'playwright-core'

/** Shows a word that an input method has not finished. The keys are part of its making; `insertText` ends it. */
export const composeWord = async (page: Page, text: string, ...keys: string[]): Promise<void> => {
  const session = await page.context().newCDPSession(page)
  await session.send('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  })
  for (const key of keys) {
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key, windowsVirtualKeyCode: 229 })
  }
}
