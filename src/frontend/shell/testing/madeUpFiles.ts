/*
 * Imitates the file dialog's file system in memory. The given tree is copied into a Map, which
 * listing, path checks and folder creation share, so a created folder appears in later listings
 * while the caller's tree keeps its keys. Files come from a folder's own entries, subfolders from
 * the other keys of the Map.
 */
import type { FolderEntry } from '@/bridge/shell'
import type { FileSystem } from '@/frontend/shell/fileDialog/fileSystem'
import { isAbsolutePath, joinPath, nameOf, parentOf } from '@/frontend/shell/fileDialog/paths'

/** Folders by their path; a text stands for a folder that refuses to be read. */
export type Tree = Record<string, readonly FolderEntry[] | string>

export const file = (folder: string, name: string, size = 2048, modifiedAt = '2026-11-03T09:30:00Z') =>
  ({
    name,
    path: joinPath(folder, name),
    kind: 'file',
    size,
    modifiedAt,
    hidden: name.startsWith('.'),
  }) satisfies FolderEntry

/** A file system without a disk, for tests and for trying the dialogs. Folders appear in the one above them. */
export const createMadeUpFiles = (tree: Tree, home: string, delay = 0): FileSystem => {
  const folders = new Map(Object.entries(tree))
  const entriesOf = (path: string): FolderEntry[] => {
    // With keys "/a" and "/a/b", listing "/a" yields the folder "b" although no entry names it.
    const inside = [...folders.keys()].filter((other) => other !== path && parentOf(other) === path)
    const own = folders.get(path) ?? []
    return [
      ...inside.map((other) => ({ ...file(path, nameOf(other), 0), kind: 'folder' }) satisfies FolderEntry),
      ...(typeof own === 'string' ? [] : own),
    ]
  }
  // Even a delay of 0 passes through a timer, so a listing never arrives in the same task as the
  // call.
  const answer = () => new Promise((resolve) => setTimeout(resolve, delay))
  const kindOf = (path: string) => {
    if (folders.has(path)) return 'folder'
    const folder = parentOf(path)
    // A file has no key of its own, so it is looked for among its parent's entries.
    return folder !== null && entriesOf(folder).some((entry) => entry.path === path) ? 'file' : 'missing'
  }

  return {
    listPlaces: async () => [
      { name: 'Home', path: home, kind: 'home' },
      { name: 'Documents', path: joinPath(home, 'Documents'), kind: 'documents' },
      { name: 'Downloads', path: joinPath(home, 'Downloads'), kind: 'downloads' },
      { name: 'File system', path: '/', kind: 'drive' },
    ],
    listFolder: async (path) => {
      await answer()
      const own = folders.get(path)
      if (own === undefined) throw new Error(`The folder "${path}" doesn't exist.`)
      if (typeof own === 'string') throw new Error(own)
      return { path, entries: entriesOf(path) }
    },
    resolvePath: async (typed, folder) => {
      const text = typed.replace(/^~/, home)
      // Drops a closing slash unless it is the whole path: "/a/" becomes "/a", but "/" stays.
      const path = (isAbsolutePath(text) ? text : joinPath(folder, text)).replace(/(?<=.)\/$/, '')
      return { path, kind: kindOf(path), parentExists: folders.has(parentOf(path) ?? '') }
    },
    createFolder: async (path) => {
      if (kindOf(path) !== 'missing') throw new Error(`"${path}" exists already.`)
      // Starts as an empty array, since undefined would count as missing and a text as a refusal.
      folders.set(path, [])
    },
  }
}
