/**
 * What the window itself needs from the back end, beside the product's own requests: the menu, the file
 * dialogs that the page draws, the clipboard, full screen. Only `src/desktop` and `src/frontend/shell` speak it.
 */

export interface FileFilter {
  name: string
  /** Without the dot; "*" accepts every file. */
  extensions: string[]
}

export interface OpenDialogOptions {
  title: string
  filters?: FileFilter[]
  /** A folder to begin in, or a file to have selected. */
  defaultPath?: string
}

export interface SaveDialogOptions {
  title: string
  filters?: FileFilter[]
  /** The proposed name, or a whole path. */
  defaultPath?: string
}

export interface ClipboardContent {
  text?: string
  html?: string
  /** Base64. */
  png?: string
}

export interface FolderEntry {
  name: string
  path: string
  kind: 'folder' | 'file'
  /** Bytes; 0 for a folder. */
  size: number
  modifiedAt: string
  hidden: boolean
}

export interface FolderListing {
  path: string
  entries: FolderEntry[]
}

export interface Place {
  name: string
  path: string
  kind: 'home' | 'desktop' | 'documents' | 'downloads' | 'drive'
}

/** What a typed path stands for, seen from the folder that the dialog shows. */
export interface ResolvedPath {
  path: string
  kind: 'folder' | 'file' | 'missing'
  /** Whether its folder exists, so that a new file can be written there. */
  parentExists: boolean
}

/** Menu items that the page or the shell carries out by itself. */
export type MenuRole =
  | 'about'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'pasteAndMatchStyle'
  | 'delete'
  | 'selectAll'
  | 'reload'
  | 'forceReload'
  | 'toggleDevTools'
  | 'resetZoom'
  | 'zoomIn'
  | 'zoomOut'
  | 'toggleFullScreen'
  | 'minimize'
  | 'quit'

/** `shortcut` reads like "CmdOrCtrl+Shift+S"; a command is named by its id. */
export type MenuItemView =
  | { kind: 'separator' }
  | { kind: 'role'; role: MenuRole; label: string; shortcut?: string }
  | { kind: 'command'; id: string; label: string; shortcut?: string }

export interface MenuView {
  label: string
  items: MenuItemView[]
}

/** What only the page can do for the back end. */
export interface PageTasks {
  pickFile(options: OpenDialogOptions): string | null
  pickSavePath(options: SaveDialogOptions): string | null
  writeClipboard(content: ClipboardContent): void
  setFullScreen(fullScreen: boolean): void
  /** Asks the user if work would be lost with the page, as a browser does before it closes one. */
  mayLeave(): boolean
}

export type PageTask = {
  [K in keyof PageTasks]: { kind: K; given: Parameters<PageTasks[K]>[0] }
}[keyof PageTasks]

export interface ShellEvents {
  /** `requestId` is that of the page's own request which needs the task done. */
  'shell:task': { id: number; task: PageTask; requestId?: number }
  'shell:titleBarColor': string
  /** The address of the new icon. */
  'shell:icon': string
}

/** Requests of the page to the shell. */
export interface ShellRequests {
  /** The page has finished loading. */
  'shell:loaded'(): void
  'shell:answer'(id: number, answer: { value: unknown } | { error: string }): void
  'shell:fullScreenChanged'(fullScreen: boolean): void
  'shell:getMenu'(): MenuView[]
  'shell:runMenuCommand'(id: string): void
  'shell:runMenuRole'(role: MenuRole): void
  'shell:listPlaces'(): Place[]
  /** Fails with a message for a folder that can't be read. */
  'shell:listFolder'(path: string): FolderListing
  'shell:resolvePath'(typed: string, folder: string): ResolvedPath
  'shell:createFolder'(path: string): void
  /** The path of the file that the page holds in its file carrier (see `src/frontend/shell/filePath`), or "". */
  'shell:getFilePath'(carrierId: string): string
}
