import { resolve } from 'node:path'
import { isFile } from '@/backend/stores/isFile'
import { IPC_CHANNELS } from '@/bridge/channels'
import type { AppWindow } from '@/desktop/desktop'
import { PROJECT_FILE_EXTENSION } from '@/shared/projects/projectFile'

/** A newer path replaces one that was not delivered yet. */
let pendingOpenProjectPath: string | null = null

/** The absolute path of an existing project file, or null. A relative one counts from `workingDirectory`. */
const extractValidProjectPath = (rawArg: unknown, workingDirectory = process.cwd()): string | null => {
  if (typeof rawArg !== 'string') return null
  const text = rawArg.trim()
  if (text === '' || text.startsWith('-') || text.includes('\0')) return null
  if (!text.toLowerCase().endsWith(PROJECT_FILE_EXTENSION)) return null
  const path = resolve(workingDirectory, text)
  return isFile(path) ? path : null
}

/** `argv` begins with the program's own path. */
export const extractValidProjectPathFromArgv = (argv: string[], workingDirectory?: string): string | null => {
  for (const arg of argv.slice(1)) {
    const path = extractValidProjectPath(arg, workingDirectory)
    if (path) return path
  }
  return null
}

/** False for a path that is no project file. Without a window that can take it, the path waits for one. */
export const dispatchOrQueueOpenProjectFile = (
  rawFilePath: string,
  targetWindow: AppWindow | null,
  isRendererReady: boolean,
): boolean => {
  const path = extractValidProjectPath(rawFilePath)
  if (!path) return false
  if (targetWindow?.isOpen && isRendererReady) {
    targetWindow.focus()
    targetWindow.send(IPC_CHANNELS.PROJECT_OPEN_FILE_REQUEST, path)
  } else {
    pendingOpenProjectPath = path
  }
  return true
}

/** A page that is reloading can't receive events yet. The next flush comes when it has loaded. */
export const flushPendingOpenProjectFile = (targetWindow: AppWindow | null): void => {
  if (!targetWindow?.isReady) return
  const path = consumePendingOpenProjectFile()
  if (path) targetWindow.send(IPC_CHANNELS.PROJECT_OPEN_FILE_REQUEST, path)
}

export const consumePendingOpenProjectFile = (): string | null => {
  const path = pendingOpenProjectPath
  pendingOpenProjectPath = null
  return path
}
