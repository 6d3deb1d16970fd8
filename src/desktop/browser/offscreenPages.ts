/*
 * Turns HTML into a PDF or a PNG with a headless browser that lives for one render. `render`
 * writes the HTML to a temporary file, starts the browser, lets `openPage` load the file and
 * passes the session to the capture step, the one part in which the two formats differ. It clears
 * up whether or not that worked. Calls share no state and may overlap.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { OffscreenPages } from '@/desktop/desktop'
import { browserFlags } from './browserFlags'
import { type DevtoolsPipe, startBrowser } from './devtoolsPipe'

const DENSITY = 2
/** The browser can't draw a higher picture. */
const MOST_PIXELS_HIGH = 16_000

/** Each render has a browser, a profile and a file of its own, which end with it. */
export const createOffscreenPages = (executable: string): OffscreenPages => {
  return {
    toPdf: (html, { landscape }) =>
      render(executable, html, async (browser, sessionId) => {
        const options = { landscape, printBackground: true, preferCSSPageSize: true }
        const { data } = await browser.send('Page.printToPDF', options, sessionId)
        return Buffer.from(data, 'base64')
      }),

    toPng: (html, { width, height, settleMs }) =>
      render(executable, html, async (browser, sessionId) => {
        const resize = (height: number) => {
          // A page 10000 high gets 1.6 instead of 2, which makes the picture 16000 high and
          // narrows it in proportion.
          const deviceScaleFactor = Math.min(DENSITY, MOST_PIXELS_HIGH / height)
          const metrics = { width, height, deviceScaleFactor, mobile: false }
          return browser.send('Emulation.setDeviceMetricsOverride', metrics, sessionId)
        }
        // A scroll bar would narrow the page while its height is measured.
        await browser.send('Emulation.setScrollbarsHidden', { hidden: true }, sessionId)
        // The width must be set before measuring, because the height of wrapped text depends on
        // it.
        await resize(height)
        const expression = 'document.documentElement.scrollHeight'
        const { result } = await browser.send('Runtime.evaluate', { expression }, sessionId)
        // The height asked for is a minimum: a page of 900 asked for at 200 is captured at 900.
        if (Number(result.value) > height) await resize(Number(result.value))
        await sleep(settleMs)
        const { data } = await browser.send('Page.captureScreenshot', { format: 'png' }, sessionId)
        return Buffer.from(data, 'base64')
      }),
  }
}

type Capture = (browser: DevtoolsPipe, sessionId: string) => Promise<Uint8Array>

const render = async (executable: string, html: string, capture: Capture): Promise<Uint8Array> => {
  // Overlapping renders share the process id and perhaps the millisecond; the random part tells
  // them apart.
  const name = `${process.pid}-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`
  const file = join(tmpdir(), `tessarel-export-${name}.html`)
  const profileFolder = await mkdtemp(join(tmpdir(), `tessarel-browser-${process.pid}-`))
  let browser: DevtoolsPipe | undefined
  try {
    // The temporary folder is everybody's, the data isn't.
    await writeFile(file, html, { mode: 0o600 })
    browser = await startBrowser(executable, [...browserFlags(profileFolder, true), '--no-startup-window'])
    // Without this `await`, `finally` would end the browser in the middle of the capture.
    return await capture(browser, await openPage(browser, pathToFileURL(file).href))
  } finally {
    // The browser goes first, since it may write to its profile for as long as it runs.
    await browser?.end()
    await removeQuietly(file)
    await removeQuietly(profileFolder)
  }
}

/** Leftovers in the temporary folder are no reason to fail an export. */
const removeQuietly = async (path: string): Promise<void> => {
  await rm(path, { recursive: true, force: true, maxRetries: 5 }).catch(() => {})
}

/** Loads a page that runs no scripts and reads nothing but its own file. */
const openPage = async (browser: DevtoolsPipe, url: string): Promise<string> => {
  // Starts blank, so that the listener and the limits below are in place before the real page
  // makes its first request.
  const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank' })
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })

  // Listens before `load` runs, because events aren't kept for later listeners.
  const loaded = new Promise<void>((resolve, reject) => {
    browser.onEvent((event) => {
      if (event.method === 'Page.loadEventFired') resolve()
      if (event.method !== 'Fetch.requestPaused') return
      const { requestId, request } = event.params
      const answer =
        request.url === url
          ? browser.send('Fetch.continueRequest', { requestId }, sessionId)
          : browser.send('Fetch.failRequest', { requestId, errorReason: 'AccessDenied' }, sessionId)
      answer.catch(reject)
    })
    browser.ended.then(() => reject(new Error('The browser ended before the page had loaded.')))
  })

  // Navigation comes last: the load event, the script ban and the request filter must be on by
  // then.
  const load = async () => {
    await browser.send('Page.enable', {}, sessionId)
    await browser.send('Emulation.setScriptExecutionDisabled', { value: true }, sessionId)
    await browser.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] }, sessionId)
    const { errorText } = await browser.send('Page.navigate', { url }, sessionId)
    if (errorText) throw new Error(`The page to export did not load: ${errorText}`)
  }
  // Both run at once, since the navigation's own request is held until the listener lets it
  // through.
  await Promise.all([load(), loaded])

  // A picture that was refused or is broken fails to decode; catching that lets the export go on
  // without it.
  const fontsAndImages =
    'Promise.all([document.fonts.ready, ...Array.from(document.images, (i) => i.decode().catch(() => {}))])'
  await browser.send('Runtime.evaluate', { expression: fontsAndImages, awaitPromise: true }, sessionId)
  return sessionId
}
