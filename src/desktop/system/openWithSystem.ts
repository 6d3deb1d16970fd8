import { access } from 'node:fs/promises'
import { resolve } from 'node:path'
import { openAddressCommand, openPathCommand, showInFolderCommands } from './openCommands'
import { startProgram } from './startProgram'

export const openExternal = async (url: string): Promise<void> => {
  await startProgram(openAddressCommand(process.platform, new URL(url).href))
}

export const openPath = async (path: string): Promise<void> => {
  await startProgram(openPathCommand(process.platform, await findExisting(path)))
}

export const showInFolder = async (path: string): Promise<void> => {
  const commands = showInFolderCommands(process.platform, await findExisting(path))
  let failure: unknown
  for (const command of commands) {
    try {
      return await startProgram(command)
    } catch (error) {
      failure = error
    }
  }
  throw failure
}

/** The absolute path, which no program can take for an option. */
const findExisting = async (path: string): Promise<string> => {
  const absolute = resolve(path)
  await access(absolute).catch((error) => {
    throw new Error(`"${absolute}" can't be found.`, { cause: error })
  })
  return absolute
}
