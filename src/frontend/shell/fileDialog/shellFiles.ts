/*
 * Provides the dialogs' file system by passing each call on to the shell as a request over the
 * socket.
 */
import { askShell } from '@/frontend/shell/link'
import type { FileSystem } from './fileSystem'

export const shellFiles: FileSystem = {
  listPlaces: () => askShell('shell:listPlaces'),
  listFolder: (path) => askShell('shell:listFolder', path),
  resolvePath: (typed, folder) => askShell('shell:resolvePath', typed, folder),
  createFolder: (path) => askShell('shell:createFolder', path),
}
