import { existsSync, renameSync } from 'node:fs'
import { join, parse } from 'node:path'

/** Renames a file that can't be read, so that its content can still be rescued by hand. */
export const setAside = (path: string): void => {
  const { dir, name, ext } = parse(path)
  let count = 1
  let kept: string
  do kept = join(dir, `${name}.unreadable-${count++}${ext}`)
  while (existsSync(kept))
  renameSync(path, kept)
  console.warn(`${path} can't be read. It was kept as ${kept}, and a new one begun.`)
}
