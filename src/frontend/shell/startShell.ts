import { dropBrowserHabits } from './browserHabits'
import { reportFullScreen } from './fullScreen'
import { onShellEvent, reportLoaded } from './link'
import { listenForMenuShortcuts, loadAppMenu } from './menu/appMenuStore'
import { listenForWheelZoom, restoreZoom } from './menu/zoom'
import { carryOutPageTasks } from './pageTasks'

const setIcon = (address: string) => {
  const link = document.querySelector<HTMLLinkElement>('link[rel=icon]')
  if (link) link.href = address
}

/** The title bar of the system takes the colour of the page's own. */
const matchTitleBar = () => {
  const meta = document.querySelector<HTMLMetaElement>('meta[name=theme-color]')
  if (meta) meta.content = getComputedStyle(document.body).backgroundColor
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
  onShellEvent('shell:icon', setIcon)
  onShellEvent('shell:titleBarColor', matchTitleBar)
  void loadAppMenu()
  if (document.readyState === 'complete') reportLoaded()
  else window.addEventListener('load', reportLoaded)
}
