export type MenuAction = 'new_connection' | 'open' | 'save_as'

/** The one-way messages from the back end to the window, with what each one carries. */
export interface WorkbenchEvents {
  'app:fullScreenChanged': boolean
  'project:menuAction': MenuAction
  /** The absolute path of an existing project file. */
  'project:openFileRequest': string
}
