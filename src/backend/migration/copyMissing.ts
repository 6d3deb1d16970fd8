import { constants, copyFileSync, existsSync, mkdirSync, readdirSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** Answers whether the file was copied. One that is there stays as it is, and a failure leaves nothing behind. */
export const copyMissingFile = (source: string, target: string): boolean => {
  if (existsSync(target) || !existsSync(source)) return false
  try {
    mkdirSync(dirname(target), { recursive: true, mode: 0o700 })
    copyFileSync(source, target, constants.COPYFILE_EXCL)
    return true
  } catch {
    return false
  }
}

/** Notes each copied file in `copied`, as `relPrefix` and its path below the folder. */
export const copyMissingTree = (
  srcDir: string,
  destDir: string,
  relPrefix: string,
  copied: string[],
): void => {
  for (const entry of listFolder(srcDir)) {
    const [source, target] = [join(srcDir, entry.name), join(destDir, entry.name)]
    const name = `${relPrefix}/${entry.name}`
    if (entry.isDirectory()) copyMissingTree(source, target, name, copied)
    else if (entry.isFile() && copyMissingFile(source, target)) copied.push(name)
  }
}

const listFolder = (path: string) => {
  try {
    return readdirSync(path, { withFileTypes: true })
  } catch {
    return []
  }
}
