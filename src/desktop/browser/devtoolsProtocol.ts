/** The part of the browser's devtools protocol that the program speaks. */
export interface DevtoolsCommands {
  'Browser.close': Command
  'Browser.getVersion': Command<object, { product: string }>
  'Browser.getWindowForTarget': Command<{ targetId: string }, { windowId: number; bounds: WindowBounds }>
  'Browser.setPermission': Command<{ permission: { name: string }; setting: 'granted'; origin: string }>
  'Browser.setWindowBounds': Command<{ windowId: number; bounds: WindowBounds }>
  'DOM.getFileInfo': Command<{ objectId: string }, { path: string }>
  'Emulation.setDeviceMetricsOverride': Command<{
    /**
     * In CSS pixels. The picture measures this times `deviceScaleFactor`: 320 by 200 at a factor
     * of 2 gives 640 by 400.
     */
    width: number
    height: number
    deviceScaleFactor: number
    mobile: boolean
  }>
  'Emulation.setScriptExecutionDisabled': Command<{ value: boolean }>
  'Emulation.setScrollbarsHidden': Command<{ hidden: boolean }>
  'Fetch.continueRequest': Command<{ requestId: string }>
  'Fetch.enable': Command<{ patterns: { urlPattern: string; resourceType?: 'Document' }[] }>
  'Fetch.failRequest': Command<{ requestId: string; errorReason: 'Aborted' | 'AccessDenied' }>
  'Page.addScriptToEvaluateOnNewDocument': Command<{ source: string }>
  'Page.bringToFront': Command
  'Page.captureScreenshot': Command<{ format: 'png' }, { data: string }>
  'Page.close': Command
  'Page.enable': Command
  'Page.navigate': Command<{ url: string }, { errorText?: string }>
  'Page.printToPDF': Command<
    { landscape: boolean; printBackground: boolean; preferCSSPageSize: boolean },
    { data: string }
  >
  'Runtime.addBinding': Command<{ name: string }>
  'Runtime.enable': Command
  'Runtime.evaluate': Command<
    { expression: string; awaitPromise?: boolean; returnByValue?: boolean },
    { result: { objectId?: string; value?: unknown } }
  >
  'Runtime.setMaxCallStackSizeToCapture': Command<{ size: number }>
  'Storage.setCookies': Command<{ cookies: Cookie[] }>
  'Target.attachToTarget': Command<{ targetId: string; flatten: true }, { sessionId: string }>
  'Target.closeTarget': Command<{ targetId: string }>
  'Target.createTarget': Command<{ url: string }, { targetId: string }>
  'Target.openDevTools': Command<{ targetId: string }>
  'Target.setDiscoverTargets': Command<{ discover: true; filter: { type: string }[] }>
}

/**
 * Pairs what a command takes with what it answers, so that `send` infers both from the method's
 * name. The defaults serve commands such as `Page.enable`, sent with `{}` and awaited for their
 * end alone. These are types only: at run time the answer is parsed and passed on without a check
 * of its shape.
 */
interface Command<Params = object, Result = object> {
  params: Params
  result: Result
}

/** The events that the program listens to; the browser sends others too. `sessionId` names the page. */
export type DevtoolsEvent = { sessionId?: string } & (
  | { method: 'Fetch.requestPaused'; params: PausedRequest }
  | { method: 'Page.javascriptDialogOpening' | 'Page.javascriptDialogClosed'; params: object }
  | { method: 'Page.loadEventFired'; params: object }
  | { method: 'Runtime.bindingCalled'; params: { payload: string } }
  | { method: 'Target.targetCreated'; params: { targetInfo: TargetInfo } }
  | { method: 'Target.targetDestroyed'; params: { targetId: string } }
)

/**
 * Used both ways: `Browser.getWindowForTarget` reports it and `Browser.setWindowBounds` takes it.
 */
export interface WindowBounds {
  windowState: 'normal' | 'minimized' | 'maximized' | 'fullscreen'
}

/**
 * A request that the browser holds back after `Fetch.enable`. It stays held until
 * `Fetch.continueRequest` or `Fetch.failRequest` names its `requestId`, so a listener that sends
 * neither leaves the page waiting.
 */
export interface PausedRequest {
  requestId: string
  /** The target's id for the page itself, another one for a frame inside it. */
  frameId: string
  request: { url: string }
}

/**
 * The `targetId` is what `Target.attachToTarget` takes. Commands to the page itself then carry the
 * `sessionId` from that answer, not this id.
 */
export interface TargetInfo {
  targetId: string
  url: string
}

interface Cookie {
  name: string
  value: string
  /**
   * Tells the browser which host the cookie belongs to, as no domain is given.
   */
  url: string
  /**
   * When true, scripts in the page can't read the cookie through `document.cookie`.
   */
  httpOnly: boolean
  /**
   * Keeps the cookie out of requests that another site starts.
   */
  sameSite: 'Strict'
}
