import { constants } from 'node:fs'
import { access, mkdir } from 'node:fs/promises'

/** Makes the data folder when it is missing, and fails with a line for the user when it can't be used. */
export async function prepareDataFolder(dataFolder: string): Promise<void> {
  try {
    await mkdir(dataFolder, { recursive: true, mode: 0o700 })
    await access(dataFolder, constants.R_OK | constants.W_OK | constants.X_OK)
  } catch {
    throw new Error(
      `The data folder ${dataFolder} can't be written. Make it a folder that you may write to, then start again.`,
    )
  }
}
