import { createHash } from 'node:crypto'
import { chmod, lstat, mkdir, realpath } from 'node:fs/promises'
import { userInfo } from 'node:os'
import { join } from 'node:path'
import { APP_BRANDING } from '@/shared/app/branding'
import { prepareDataFolder } from './dataFolder'

/** Where the launches with one data folder find each other. */
export interface MeetingPlace {
  /** A Unix socket, or a named pipe on Windows. */
  socketPath: string
  /** Exists while one launch finds out whether it is the first. */
  claimPath: string
}

/** The shortest limit among the systems: macOS takes 104 bytes with the closing zero. */
const LONGEST_SOCKET_PATH = 103

export const findMeetingPlace = async (dataFolder: string): Promise<MeetingPlace> => {
  await prepareDataFolder(dataFolder)
  const realFolder = await realpath(dataFolder)
  const shortName = `${APP_BRANDING.storageNamespace}-${createHash('sha256').update(realFolder).digest('hex').slice(0, 16)}`
  const ownFolder = join(realFolder, 'instance')
  if (process.platform === 'win32') {
    await mkdir(ownFolder, { recursive: true })
    return { socketPath: `\\\\.\\pipe\\${shortName}`, claimPath: join(ownFolder, 'claim') }
  }
  const fits = Buffer.byteLength(join(ownFolder, 'socket')) <= LONGEST_SOCKET_PATH
  // Not the system's temporary folder: its variable may differ between two launches.
  const folder = fits ? ownFolder : `/tmp/${shortName}-${userInfo().uid}`
  await makePrivateFolder(folder)
  return { socketPath: join(folder, 'socket'), claimPath: join(folder, 'claim') }
}

/** The folder keeps others away from the socket, whatever rights the socket itself has. */
const makePrivateFolder = async (folder: string): Promise<void> => {
  await mkdir(folder, { recursive: true, mode: 0o700 }).catch(() => {})
  const found = await lstat(folder).catch(() => null)
  if (!found?.isDirectory() || found.uid !== userInfo().uid) {
    throw new Error(`${folder} must be a folder of your own. Remove it, then start again.`)
  }
  await chmod(folder, 0o700)
}
