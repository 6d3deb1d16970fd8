/*
 * Keeps the old file as it is until the new one is written and synced; a failed write removes the
 * temporary file and passes the error on.
 */
import { randomUUID } from 'node:crypto'
import { access, constants, type FileHandle, mkdir, open, realpath, rm, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { putInPlace } from '@/desktop/system/durableFolder'
import { noteUnfinished } from './leftovers'

/** Writes a file beside its target and puts it in place once it is whole. Returns its size. */
export const replaceFile = async (
  filePath: string,
  write: (file: FileHandle) => Promise<void>,
): Promise<number> => {
  await mkdir(dirname(filePath), { recursive: true })
  const target = await realpath(filePath).catch(() => filePath)
  const old = await stat(target).catch(() => null)
  // Replacing a file can need rights to its folder alone, so a read-only target has to be refused
  // here.
  if (old) await access(target, constants.W_OK)
  const temporary = `${target}.${randomUUID().slice(0, 8)}.tmp`
  // Comes before the file is opened, as a kill in between would otherwise leave a file without a
  // note.
  const forget = noteUnfinished(temporary)
  try {
    const file = await open(temporary, 'wx', old?.mode)
    try {
      await write(file)
      await file.sync()
    } finally {
      await file.close()
    }
    putInPlace(temporary, target)
  } catch (error) {
    await rm(temporary, { force: true })
    throw error
  } finally {
    forget()
  }
  return (await stat(target)).size
}
