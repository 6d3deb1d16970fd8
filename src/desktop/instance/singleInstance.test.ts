/*
 * Runs the instance lock against real sockets and temporary folders, with several launches played
 * by this one process. Tests take locks through `launch`, or add them to `locks` themselves, so
 * that the cleanup can release them before the data folder is deleted. The cases go from a plain
 * hand-over to left sockets, simultaneous launches, holders that are ending, and partners that
 * give up or hang.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, rm, stat, utimes, writeFile } from 'node:fs/promises'
import { connect, createServer, Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { findMeetingPlace } from './meetingPlace'
import { type InstanceLock, takeInstanceLock } from './singleInstance'

let dataFolder: string
const locks: InstanceLock[] = []

/**
 * Keeps refused results in the list as well; `release` skips them because they hold nothing.
 */
const launch = async (onSecondLaunch: Parameters<typeof takeInstanceLock>[1] = () => '') => {
  const lock = await takeInstanceLock(dataFolder, onSecondLaunch)
  locks.push(lock)
  return lock
}

/**
 * May run twice for one lock, once in a test and again in the cleanup: closing a server that is
 * already closed, without a callback, does no harm.
 */
const release = (lock: InstanceLock | undefined) => {
  if (lock?.held) lock.release()
}

beforeEach(async () => {
  dataFolder = await mkdtemp(join(tmpdir(), 'instance-'))
})

afterEach(async () => {
  // The test of the hanging instance fakes the timers; they are restored here even if it fails
  // halfway.
  vi.useRealTimers()
  locks.splice(0).forEach(release)
  await rm(dataFolder, { recursive: true })
})

it('hands the arguments and folder of a second launch to the first, and its answer back', async () => {
  const onSecondLaunch = vi.fn(() => 'It is here.')
  const first = await launch(onSecondLaunch)
  expect(first.held).toBe(true)
  expect(await launch()).toEqual({ held: false, answer: 'It is here.' })
  // Both launches run in this process, so the arguments and folder handed over are its own.
  expect(onSecondLaunch.mock.calls).toEqual([[process.argv, process.cwd()]])
  release(first)
  expect((await launch()).held).toBe(true)
})

it('keeps launches with other data folders apart', async () => {
  await launch()
  const other = await takeInstanceLock(join(dataFolder, 'other'), () => '')
  locks.push(other)
  expect(other.held).toBe(true)
})

/** Leaves its socket behind, as a killed program does. */
const crash = async (socketPath: string) => {
  // It has to be another process: a server closed in this one would remove its socket file. With
  // `-e`, `process.argv[1]` is the first argument after the script, here the socket path. The
  // printed word tells that the socket exists, so the kill can't come too early.
  const program = `require('net').createServer().listen(process.argv[1], () => console.log('listens'))`
  const crashing = spawn(process.execPath, ['-e', program, socketPath])
  await once(crashing.stdout, 'data')
  crashing.kill('SIGKILL')
  await once(crashing, 'exit')
  expect((await stat(socketPath)).isSocket()).toBe(true)
}

it('replaces what a crashed instance left', async () => {
  const { socketPath, claimPath } = await findMeetingPlace(dataFolder)
  await crash(socketPath)
  await mkdir(claimPath)
  // Dates the claim to 1970, far beyond the 2000 ms after which a claim counts as left over. A
  // fresh one would be respected until it reached that age.
  await utimes(claimPath, 0, 0)
  expect((await launch()).held).toBe(true)
  // Shows that the new socket can really be reached, not just that the old one was removed.
  expect((await launch()).held).toBe(false)
})

it('finds one holder among launches at the same moment, beside a left socket', async () => {
  await crash((await findMeetingPlace(dataFolder)).socketPath)
  const onSecondLaunch = vi.fn(() => '')
  const all = await Promise.all(Array.from({ length: 20 }, () => launch(onSecondLaunch)))
  expect(all.filter(({ held }) => held)).toHaveLength(1)
  // The 20 launches make one holder, and each of the other 19 must reach it exactly once. Without
  // the claim, two could find the dead socket together and one would delete the other's new one.
  expect(onSecondLaunch).toHaveBeenCalledTimes(19)
})

it('meets in a short private folder when the data folder has a long path', async () => {
  // 160 characters in this one name already exceed the 103 bytes allowed for a socket path, which
  // forces the folder under /tmp.
  const long = join(dataFolder, 'long'.repeat(40))
  const { socketPath } = await findMeetingPlace(long)
  expect(socketPath.length).toBeLessThan(104)
  expect((await stat(dirname(socketPath))).mode & 0o777).toBe(0o700)
  const first = await takeInstanceLock(long, () => '')
  locks.push(first)
  expect([first.held, (await takeInstanceLock(long, () => '')).held]).toEqual([true, false])
  release(first)
  // This folder lies outside `dataFolder`, so the cleanup after each test wouldn't remove it.
  await rm(dirname(socketPath), { recursive: true })
})

it('takes the place of an instance that is ending, and waits until it has ended', async () => {
  const onSecondLaunch = vi.fn(() => '')
  const ending = await launch(onSecondLaunch)
  if (ending.held) ending.retire()
  const next = launch()
  // A retired holder closes the connection unanswered, and the launch tries again after 100 ms. At
  // 50 ms it must therefore still be pending.
  const isWaiting = await Promise.race([next, new Promise((resolve) => setTimeout(resolve, 50, 'waiting'))])
  expect(isWaiting).toBe('waiting')
  release(ending)
  expect((await next).held).toBe(true)
  expect(onSecondLaunch).not.toHaveBeenCalled()
})

it('takes the place of an instance that ends while this launch is reaching for it', async () => {
  const ending = await launch()
  // Taken before the spy is set, or the replacement would call itself.
  const { connect } = Socket.prototype
  vi.spyOn(Socket.prototype, 'connect').mockImplementationOnce(function (this: Socket, ...args) {
    connect.apply(this, args)
    // Releases the lock right after the connection attempt has begun. Whether the launch then
    // finds nobody or gets no answer, it must end up as the holder.
    release(ending)
    return this
  })
  expect((await launch()).held).toBe(true)
})

it.each([
  ['ends', true],
  ['stays', false],
])('keeps a launch waiting while it may end, and then %s', async (_, ends) => {
  const onSecondLaunch = vi.fn(() => '')
  const first = await launch(onSecondLaunch)
  if (!first.held) throw new Error('The lock was taken.')
  // The deferred promise resolves only after `retire` and `release` have run, so the waiting
  // connection already sees a retired instance and is closed without an answer. In the other case
  // it is answered after 100 ms, well within the 5000 ms a launch waits.
  const settled = new Promise((resolve) => setTimeout(resolve, 100)).then(() => {
    if (!ends) return
    first.retire()
    release(first)
  })
  first.deferLaunches(settled)
  expect((await launch()).held).toBe(ends)
  expect(onSecondLaunch).toHaveBeenCalledTimes(ends ? 0 : 1)
})

it('outlives a launch that gave up before it was answered', async () => {
  const onSecondLaunch = vi.fn(() => '')
  await launch(onSecondLaunch)
  const { socketPath } = await findMeetingPlace(dataFolder)
  const impatient = connect(socketPath, () => {
    impatient.write(`${JSON.stringify({ argv: [], workingDirectory: '/' })}\n`, () => impatient.destroy())
  })
  // By now the sender has hung up or is about to, so the answer may have nowhere to go. The next
  // launch shows that the holder still serves.
  await expect.poll(() => onSecondLaunch).toHaveBeenCalledOnce()
  expect((await launch()).held).toBe(false)
})

it('gives up on a first instance that hangs', async () => {
  const { socketPath } = await findMeetingPlace(dataFolder)
  const hanging = createServer().listen(socketPath)
  await once(hanging, 'listening')
  // Only these two are faked, so that the socket traffic goes on in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The expectation is attached before time moves on, so the rejection is never left unhandled.
  const second = expect(launch()).rejects.toThrow("doesn't answer")
  const [connection] = await once(hanging, 'connection')
  // The launch sets its timer before it writes, so once its line arrives the 5000 ms can be
  // advanced without missing it.
  await once(connection, 'data')
  await vi.advanceTimersByTimeAsync(5000)
  await second
  hanging.close()
})

it('names a data folder that cannot be used', async () => {
  // A plain file stands where the folder should be, so the launch fails while preparing the
  // folder, before any socket is involved.
  await writeFile(join(dataFolder, 'file'), '')
  await expect(takeInstanceLock(join(dataFolder, 'file'), () => '')).rejects.toThrow(
    /data folder .*file can't be/,
  )
})
