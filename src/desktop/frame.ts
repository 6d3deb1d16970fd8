import type { BrowserWindow } from './browser/appWindow'
import type { PageTaskList } from './pageTasks'
import { askingRequest } from './server/askingClient'

/** What holds the page: the program's own window, or a tab of somebody's browser. */
export type Frame = Omit<BrowserWindow, 'isFullScreen'>

/** A browser tab can be asked for full screen and for nothing else. */
export const createTabFrame = (tasks: PageTaskList, onClosed: () => void): Frame => ({
  version: 'a browser tab',
  focus: async () => {},
  minimize: async () => {},
  setFullScreen: async (fullScreen) => {
    await tasks.give('setFullScreen', fullScreen)
    return fullScreen
  },
  getFilePath: async () => '',
  openDevTools: async () => {},
  close: async () => {
    // Who ends the program from the terminal may not see the tab.
    if (!askingRequest() || (await tasks.give('mayLeave', undefined))) onClosed()
  },
  closed: Promise.resolve(),
})
