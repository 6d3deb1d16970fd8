import { askShell } from './link'

/** The window tells nobody that it went full screen; the page sees it. */
export const reportFullScreen = () =>
  matchMedia('(display-mode: fullscreen)').addEventListener('change', ({ matches }) =>
    askShell('shell:fullScreenChanged', matches),
  )

/** For a page in a browser tab; the program's own window is switched from outside. */
export const setPageFullScreen = (fullScreen: boolean): Promise<void> =>
  fullScreen ? document.documentElement.requestFullscreen() : document.exitFullscreen()
