/*
 * Connects the page to the window around it. startShell first applies colours, zoom and shortcuts,
 * then registers for shell events and finally reports that the page has loaded. A task arrives as
 * a 'shell:task' event, is looked up by its kind in one table, and its value or error text returns
 * through askShell under the id it came with. The task listener is registered before loading is
 * reported.
 */
import type { PageTasks } from '@/bridge/shell'
import { confirmOnce } from '@/frontend/ui/overlay/confirm'
import { APP_BRANDING } from '@/shared/app/branding'
import { extractErrorMessage } from '@/shared/errorMessage'
import { dropBrowserHabits } from './browserHabits'
import { writeClipboard } from './clipboard'
import { pickFile, pickSavePath } from './fileDialog/fileDialogStore'
import { reportFullScreen, setPageFullScreen } from './fullScreen'
import { askShell, onShellEvent, reportLoaded } from './link'
import { listenForMenuShortcuts, loadAppMenu } from './menu/appMenuStore'
import { listenForWheelZoom, restoreZoom } from './menu/zoom'
import { showProgress } from './toasts'

/**
 * Mapped over PageTasks, so a task added there fails to compile until the table below carries it
 * out.
 */
type Carrying = {
  [K in keyof PageTasks]: (
    given: Parameters<PageTasks[K]>[0],
    requestId: number | undefined,
  ) => Promise<ReturnType<PageTasks[K]>>
}

const mayLeave = async (): Promise<boolean> => {
  // dispatchEvent returns false only when a listener cancels, which needs cancelable; without it
  // the question would never appear.
  const leaving = new Event('beforeunload', { cancelable: true })
  return (
    window.dispatchEvent(leaving) ||
    confirmOnce({
      title: `Exit ${APP_BRANDING.productName}?`,
      text: 'Unsaved work, an open transaction or a running statement would be lost.',
      confirm: 'Exit',
      danger: true,
    })
  )
}

const tasks: Carrying = {
  pickFile,
  pickSavePath,
  writeClipboard,
  setFullScreen: setPageFullScreen,
  mayLeave,
}

const carryOut = <K extends keyof PageTasks>(
  kind: K,
  given: Parameters<PageTasks[K]>[0],
  requestId: number | undefined,
) => tasks[kind](given, requestId)

const carryOutPageTasks = () =>
  onShellEvent('shell:task', async ({ id, task, requestId }) => {
    try {
      // The await keeps a rejected task inside this try, so its text is sent as the answer.
      await askShell('shell:answer', id, { value: await carryOut(task.kind, task.given, requestId) })
    } catch (error) {
      await askShell('shell:answer', id, { error: extractErrorMessage(error) })
    }
  })

const setIcon = (address: string) => {
  const link = document.querySelector<HTMLLinkElement>('link[rel=icon]')
  if (link) link.href = address
}

/** The title bar of the system takes the colour of the page's own. */
const matchTitleBar = () => {
  const meta = document.querySelector<HTMLMetaElement>('meta[name=theme-color]')
  if (meta) meta.content = getComputedStyle(document.body).backgroundColor
}

/** Two pages don't see each other's changes, so the last save of a worksheet wins. */
const tellOfOtherTab = () => {
  const closeMessage = showProgress(`${APP_BRANDING.productName} is also open in another tab.`)
  // A free lock is usually granted within showProgress's 300 ms, so a lone tab shows no message.
  void navigator.locks.request('page', () => {
    closeMessage()
    // Never settles, so this page holds the lock until it goes away.
    return new Promise(() => {})
  })
}

/** Everything between the page and its window that no view shows. */
export const startShell = () => {
  matchTitleBar()
  restoreZoom()
  listenForWheelZoom()
  listenForMenuShortcuts()
  if (!import.meta.env.DEV) dropBrowserHabits()
  reportFullScreen()
  carryOutPageTasks()
  tellOfOtherTab()
  onShellEvent('shell:icon', setIcon)
  onShellEvent('shell:titleBarColor', matchTitleBar)
  void loadAppMenu()
  // The load event fires once; a listener added after it would wait forever.
  if (document.readyState === 'complete') reportLoaded()
  else window.addEventListener('load', reportLoaded)
}
