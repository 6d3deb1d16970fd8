/*
 * Checks that `endWith` doesn't wait forever: the local server accepts the connection and leaves
 * it open, so the socket closes only when patience runs out.
 */
import { once } from 'node:events'
import { createServer } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'
import { ServerLines } from './serverLines'

test('a server that no longer answers holds nobody up', async () => {
  const server = createServer()
  onTestFinished(() => void server.close())
  const lines = new ServerLines()
  const line = lines.create().connect(await listenLocally(server), '127.0.0.1')
  await once(line, 'connect')

  // Faked only after the real connection stands, and only these two functions, so that socket
  // events still arrive.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const ended = lines.endWith(once(line, 'close'))
  vi.advanceTimersByTime(2000)
  // 2000 ms is within the patience of 3000 ms; the next step reaches 4000 ms.
  expect(line.destroyed).toBe(false)
  vi.advanceTimersByTime(2000)
  await ended
})
