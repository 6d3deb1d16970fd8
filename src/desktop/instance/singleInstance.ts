import { mkdir, rm, rmdir, stat } from 'node:fs/promises'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { readErrorCode } from '@/shared/errorCode'
import { cannotWrite } from './dataFolder'
import { firstInstanceHangs, handOver, type Launch, receiveLaunch } from './launchMessage'
import { findMeetingPlace, type MeetingPlace } from './meetingPlace'

/** `answer`: a line for the user from the instance that holds it; empty when its window says enough. */
export type InstanceLock = HeldLock | { held: false; answer: string }

interface HeldLock {
  held: true
  /** Makes launches wait while this instance may be about to end, or they would end with it. */
  deferLaunches(until: Promise<void>): void
  /** This instance is ending: a new launch waits for `release` and takes its place. */
  retire(): void
  release(): void
}

/**
 * One instance for each data folder. When another one runs, it gets this launch's arguments and working
 * folder, and this launch should end.
 */
export const takeInstanceLock = async (
  dataFolder: string,
  /** Returns the line that the second launch prints. */
  onSecondLaunch: (argv: string[], workingDirectory: string) => string,
): Promise<InstanceLock> => {
  const place = await findMeetingPlace(dataFolder)
  const launch: Launch = { argv: process.argv, workingDirectory: process.cwd() }
  let isRetired = false
  let deferred = Promise.resolve()
  const receive = async (connection: Socket) => {
    connection.on('error', () => connection.destroy())
    await deferred
    if (isRetired) connection.destroy()
    else receiveLaunch(connection, ({ argv, workingDirectory }) => onSecondLaunch(argv, workingDirectory))
  }
  const deferLaunches = (until: Promise<void>) => {
    deferred = until
  }
  const retire = () => {
    isRetired = true
  }
  // An instance that is ending closes the line without an answer; its place is soon free.
  for (let attempt = 0; attempt < 100; attempt++) {
    const role = await findRole(place, receive)
    if (role.kind === 'first')
      return { held: true, deferLaunches, retire, release: () => role.server.close() }
    const answer = await handOver(role.first, launch)
    if (answer !== null) return { held: false, answer }
    await sleep(100)
  }
  throw firstInstanceHangs()
}

type Role = { kind: 'first'; server: Server } | { kind: 'second'; first: Socket }

/**
 * The socket of a crashed instance stays behind and must be replaced. The claim lets one launch at a time
 * look and replace, or the slower of two would remove the new socket of the other.
 */
const findRole = async (place: MeetingPlace, receive: (connection: Socket) => void): Promise<Role> => {
  while (!(await takeClaim(place.claimPath))) await sleep(10)
  try {
    const first = await reach(place.socketPath)
    if (first) return { kind: 'second', first }
    if (process.platform !== 'win32') await rm(place.socketPath, { force: true })
    return { kind: 'first', server: await listen(place.socketPath, receive) }
  } finally {
    await rmdir(place.claimPath).catch(() => {})
  }
}

/** A claim is held for milliseconds. One that is older was left by a crash. */
const CLAIM_LIFETIME_MS = 2000

const takeClaim = async (claimPath: string): Promise<boolean> => {
  try {
    await mkdir(claimPath)
    return true
  } catch (error) {
    if (readErrorCode(error) !== 'EEXIST') throw cannotWrite(claimPath, 'Remove what is there', error)
  }
  const claim = await stat(claimPath).catch(() => null)
  const isLeftOver = claim !== null && Math.abs(Date.now() - claim.mtimeMs) > CLAIM_LIFETIME_MS
  if (isLeftOver) await rmdir(claimPath).catch(() => {})
  return false
}

/** With ECONNRESET the other instance ended before it took the connection. */
const NOBODY_LISTENS = ['ENOENT', 'ECONNREFUSED', 'ECONNRESET', 'ENOTSOCK']

const reach = (socketPath: string): Promise<Socket | null> => {
  return new Promise((resolve, reject) => {
    const socket = connect(socketPath)
    socket.once('connect', () => resolve(socket))
    socket.once('error', (error) => {
      if (NOBODY_LISTENS.includes(readErrorCode(error))) resolve(null)
      else reject(firstInstanceHangs())
    })
  })
}

const listen = (socketPath: string, receive: (connection: Socket) => void): Promise<Server> => {
  return new Promise((resolve, reject) => {
    const server = createServer(receive)
    server.on('error', (error) =>
      reject(new Error(`${error.message}. Keep the data folder on a local disk, then start again.`)),
    )
    server.listen(socketPath, () => resolve(server))
  })
}
