import type { IPC_CHANNELS } from './channels'

export type MenuAction = 'new_connection' | 'open' | 'save_as'

/** The one-way messages from the back end to the window, with what each one carries. */
export interface WorkbenchEvents {
  [IPC_CHANNELS.APP_FULLSCREEN_CHANGED]: boolean
  /** The path of a file of the data directory that was taken for an empty one. */
  [IPC_CHANNELS.APP_FILE_UNREADABLE]: string
  [IPC_CHANNELS.PROJECT_MENU_ACTION]: MenuAction
  /** The absolute path of an existing project file. */
  [IPC_CHANNELS.PROJECT_OPEN_FILE_REQUEST]: string
}
