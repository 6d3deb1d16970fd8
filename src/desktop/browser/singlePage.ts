import type { DevtoolsPipe } from './devtoolsPipe'
import type { PausedRequest, TargetInfo } from './devtoolsProtocol'
import { linkGuard, OPEN_URL_BINDING } from './pageScripts'

interface SinglePage {
  targetId: string
  sessionId: string
  /** Every address of the page begins with it. */
  address: string
  /** Receives each address that was refused. */
  onOpenUrl(url: string): void
}

/** Keeps the browser to one window and that window to its address. */
export const keepSinglePage = async (browser: DevtoolsPipe, page: SinglePage): Promise<void> => {
  const { targetId, sessionId, address } = page

  const report = (url: string) => {
    if (!url.startsWith(address)) page.onOpenUrl(url)
  }

  const judgeNavigation = ({ requestId, frameId, request }: PausedRequest) => {
    if (frameId !== targetId || request.url.startsWith(address))
      return browser.send('Fetch.continueRequest', { requestId }, sessionId)
    report(request.url)
    return browser.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }, sessionId)
  }

  const closeSecondWindow = async (target: TargetInfo) => {
    if (target.targetId === targetId || target.url.startsWith('devtools:')) return
    // Not by the page, which opens none: by the browser's context menu or a shortcut.
    report(target.url)
    await browser.send('Target.closeTarget', { targetId: target.targetId })
  }

  browser.onEvent((event) => {
    if (event.method === 'Runtime.bindingCalled') report(event.params.payload)
    if (event.method === 'Fetch.requestPaused') judgeNavigation(event.params).catch(ignoreClosed)
    if (event.method === 'Target.targetCreated')
      closeSecondWindow(event.params.targetInfo).catch(ignoreClosed)
  })

  await Promise.all([
    browser.send('Page.enable', {}, sessionId),
    browser.send('Runtime.enable', {}, sessionId),
    // Without this, the first stack trace would make the browser parse the page's script once more.
    browser.send('Runtime.setMaxCallStackSizeToCapture', { size: 0 }, sessionId),
    browser.send('Runtime.addBinding', { name: OPEN_URL_BINDING }, sessionId),
    browser.send('Page.addScriptToEvaluateOnNewDocument', { source: linkGuard }, sessionId),
    browser.send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] }, sessionId),
  ])
}

/** The page or the whole browser may close while a command is under way. */
const ignoreClosed = () => {}
