import { constants } from 'node:fs'
import { access, writeFile } from 'node:fs/promises'
import { makeFolder, putInPlace } from '@/desktop/system/durableFolder'
import { isDiskFull } from '@/shared/errorCode'

/** Makes the data folder, or a folder in it, when it is missing; fails with a line for the user when it can't be used. */
export const prepareDataFolder = async (dataFolder: string): Promise<void> => {
  try {
    makeFolder(dataFolder)
    await access(dataFolder, constants.R_OK | constants.W_OK | constants.X_OK)
  } catch (error) {
    throw cannotWrite(`The data folder ${dataFolder}`, 'Make it a folder that you may write to', error)
  }
}

/** A crash or a full disk leaves the file as it was. */
export const replaceDataFile = async (file: string, text: string): Promise<void> => {
  try {
    await writeFile(`${file}.new`, text, { flush: true })
    putInPlace(`${file}.new`, file)
  } catch (error) {
    throw cannotWrite(file, 'Remove what is there', error)
  }
}

/** One line for the user. `remedy` is what helps unless the disk is full. */
export const cannotWrite = (what: string, remedy: string, error: unknown): Error => {
  const next = isDiskFull(error) ? 'Make room on its disk' : remedy
  return new Error(`${what} can't be written. ${next}, then start again.`, { cause: error })
}
