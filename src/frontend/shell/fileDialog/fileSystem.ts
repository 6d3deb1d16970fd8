import type { FolderListing, Place, ResolvedPath } from '@/bridge/shell'

/** What the file dialogs ask of the disk. `shellFiles` is the real one. */
export interface FileSystem {
  listPlaces(): Promise<Place[]>
  /** Fails with a message for a folder that can't be read. */
  listFolder(path: string): Promise<FolderListing>
  resolvePath(typed: string, folder: string): Promise<ResolvedPath>
  createFolder(path: string): Promise<void>
}
