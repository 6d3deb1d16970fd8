/*
 * Starts the page server on a real local port with a temporary folder, and checks it from outside
 * by plain HTTP requests and web sockets. `get`, `connect` and the tests share the variable
 * `server`, so a test or its `beforeEach` must assign it before calling them. What `start` and
 * `connect` open is noted in `ends` and closed after each test, before the folder is removed.
 */
import { once } from 'node:events'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type IncomingHttpHeaders, request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as pause } from 'node:timers/promises'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { PAGE_KEY, SOCKET_PATH } from '@/bridge/protocol'
import type { Written } from '@/shared/writtenJson'
import { putListsBack, writeInPieces } from '@/shared/writtenJson'
import { askingClient } from './askingClient'
import { type PageServer, type PageServerOptions, startPageServer } from './pageServer'

let folder: string
let server: PageServer
/**
 * These run in the order in which they were added. A test may have closed its server already, so
 * `close` has to bear a second call.
 */
const ends: (() => unknown)[] = []

const start = async (options: Partial<PageServerOptions> = {}): Promise<PageServer> => {
  const started = await startPageServer({
    pageFolder: join(folder, 'page'),
    dataFolder: join(folder, 'data'),
    onRequest: async () => undefined,
    onConnect: () => {},
    onDisconnect: () => {},
    ...options,
  })
  ends.push(started.close)
  return started
}

const cookieOf = ({ cookie }: PageServer) => `${cookie.name}=${cookie.value}`

interface Answer {
  status: number | undefined
  headers: IncomingHttpHeaders
  body: string
}

/** Sends the path as it is written; `fetch` would tidy it. */
const get = async (path: string, headers: Record<string, string> = {}, method = 'GET'): Promise<Answer> => {
  // The address is taken apart and the path handed over untouched, so that `/../secret.txt`
  // reaches the server with its dots. Without a shared agent each request has a connection of its
  // own.
  const { hostname, port } = new URL(server.address)
  const sent = request({ hostname, port, path, method, headers, agent: false }).end()
  const [response] = await once(sent, 'response')
  return { status: response.statusCode, headers: response.headers, body: await text(response) }
}

const connect = async (
  headers: Record<string, string> = {},
  pageKey = server.pageKey,
): Promise<WebSocket> => {
  const { host, origin } = new URL(server.address)
  // The given headers come last and replace the valid ones, so a test can spoil one thing and
  // leave the rest right.
  const socket = new WebSocket(`ws://${host}${SOCKET_PATH}?${PAGE_KEY}=${pageKey}`, {
    headers: { Origin: origin, Cookie: cookieOf(server), ...headers },
  })
  // Noted before the socket opens, so that a refused one is cleaned up as well.
  ends.push(() => socket.terminate())
  // `once` rejects when the socket emits an error first. That is how a refused connection, with
  // its status in the message, reaches the test.
  await once(socket, 'open')
  return socket
}

/**
 * Hears only what arrives after the call. Call it right after sending, with no other wait in
 * between, or the message may be missed.
 */
const nextMessage = async (socket: WebSocket) => JSON.parse(String((await once(socket, 'message'))[0]))

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'page-server-'))
  await mkdir(join(folder, 'page/assets'), { recursive: true })
  await writeFile(join(folder, 'page/index.html'), '<p>The page</p>')
  await writeFile(join(folder, 'page/assets/main-x1.js'), 'start()')
  // Lies beside the page's folder, one level above its files: the goal of the paths that try to
  // climb out. A later test also uses it as a data folder that can't be one.
  await writeFile(join(folder, 'secret.txt'), 'private')
})

afterEach(async () => {
  // The real clock comes back first, so that closing the servers can't hang on a timer that nobody
  // advances.
  vi.useRealTimers()
  // `splice(0)` empties the list while handing it over, so the next test does not close these
  // again.
  for (const end of ends.splice(0)) await end()
  await rm(folder, { recursive: true })
})

describe('who gets in', () => {
  beforeEach(async () => {
    server = await start()
  })

  it('lets a browser with the entry address in by a cookie', async () => {
    const { pathname, search } = new URL(server.entryAddress)
    const entry = await get(pathname + search)
    expect(entry.status).toBe(303)
    // The page key stands behind the `#`, a part of the address that browsers don't send to a
    // server. The page can read it there.
    expect(entry.headers.location).toBe(`/#${PAGE_KEY}=${server.pageKey}`)
    expect(entry.headers['set-cookie']).toEqual([`${cookieOf(server)}; Path=/; HttpOnly; SameSite=Strict`])
    // Another cookie comes first, to show that the right one is found at any place in the header.
    const page = await get('/', { Cookie: `other=1; ${cookieOf(server)}` })
    expect(page).toMatchObject({ status: 200, body: '<p>The page</p>' })
  })

  // The headers are functions because this table is built before `beforeEach` has started a server
  // whose cookie and port they could name.
  it.each<[string, string, () => Record<string, string>]>([
    ['no secret', '/', () => ({})],
    ['a wrong key', '/?key=guess', () => ({})],
    ['a wrong cookie', '/', () => ({ Cookie: `${server.cookie.name}=guess` })],
    ['a foreign host name', '/', () => ({ Cookie: cookieOf(server), Host: 'evil.example' })],
    ['the cookie in place of the key', '/?key=COOKIE', () => ({})],
    [
      'a foreign name with the key',
      '/?key=KEY',
      () => ({ Host: `localhost:${new URL(server.address).port}` }),
    ],
    ['a foreign origin', '/', () => ({ Cookie: cookieOf(server), Origin: 'http://127.0.0.1:1' })],
  ])('refuses %s', async (_, path, headers) => {
    const answer = await get(
      path.replace('COOKIE', server.cookie.value).replace('KEY', server.pageKey),
      headers(),
    )
    expect(answer.status).toBe(403)
    // A refusal must not hand out the cookie that would open the page next time.
    expect(answer.headers['set-cookie']).toBeUndefined()
    expect(answer.body).not.toContain('The page')
  })

  it.each<[string, Record<string, string>]>([
    ['without the cookie', { Cookie: '' }],
    ['from a foreign page', { Origin: 'http://evil.example' }],
    ['from no page', { Origin: '' }],
    ['by a foreign host name', { Host: 'evil.example' }],
  ])('refuses the socket %s', async (_, headers) => {
    await expect(connect(headers)).rejects.toThrow('403')
    expect(server.clients.size).toBe(0)
  })

  it('refuses the socket to the cookie alone, which the browser sends to other ports too', async () => {
    // The cookie header is right both times and only the page key is wrong. The second round
    // offers the cookie's value as the key: the two secrets can't replace each other.
    for (const pageKey of ['', server.cookie.value]) await expect(connect({}, pageKey)).rejects.toThrow('403')
  })

  it('holds a new window until its cookie is set, each window for itself', async () => {
    const first = get('/opening')
    // The request has no answer of its own yet, so the timer wins the race after 50 ms and yields
    // 'held'.
    const isHeld = await Promise.race([first, new Promise((resolve) => setTimeout(resolve, 50, 'held'))])
    expect(isHeld).toBe('held')
    // One window is waiting, so this call releases it and leaves nothing over for the next.
    server.arm()
    expect(await first).toMatchObject({ status: 303, headers: { location: '/' } })

    // Now nobody waits, so the call is remembered. The next request passes at once and uses it up,
    // which is why the third is held again.
    server.arm()
    expect((await get('/opening')).status).toBe(303)
    const third = get('/opening')
    expect(await Promise.race([third, new Promise((resolve) => setTimeout(resolve, 50, 'held'))])).toBe(
      'held',
    )
    server.arm()
    await third
  })

  it('tells a window whose cookie never comes what to do', async () => {
    // Only these two are faked. `setImmediate` stays real, so the request can still travel between
    // the steps of the clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    let answer: Answer | undefined
    get('/opening').then((late) => (answer = late))
    // The server sets its timer when the request arrives, which may be after the first step. Each
    // round moves the clock by the full 30 seconds again until the answer is there.
    while (!answer) {
      vi.advanceTimersByTime(30_000)
      await new Promise(setImmediate)
    }
    expect(answer).toMatchObject({ status: 503, body: expect.stringContaining('start Tessarel again') })
  })
})

describe('files', () => {
  beforeEach(async () => {
    server = await start({
      // With null the request goes on to the page's folder; a returned file is served with its own
      // type and caching.
      serveFile: async ({ pathname }) => {
        if (!pathname.startsWith('/backgrounds/')) return null
        if (pathname !== '/backgrounds/1') throw new Error('no such image')
        return { bytes: Buffer.from('image'), contentType: 'image/jpeg', cacheControl: 'max-age=9' }
      },
    })
  })

  // The name of the entry page stays the same when its content changes, so it is not stored. A
  // file below `/assets/` has a new name for new content and may be kept for a year.
  it.each([
    ['/', 'text/html; charset=utf-8', 'no-store'],
    ['/assets/main-x1.js', 'text/javascript; charset=utf-8', 'max-age=31536000, immutable'],
    ['/backgrounds/1', 'image/jpeg', 'max-age=9'],
  ])('serves %s as %s, %s', async (path, type, caching) => {
    const { status, headers } = await get(path, { Cookie: cookieOf(server) })
    expect(status).toBe(200)
    expect(headers).toMatchObject({ 'content-type': type, 'cache-control': caching })
    expect(headers['content-security-policy']).toContain("default-src 'none'; script-src 'self'")
    expect(headers['access-control-allow-origin']).toBeUndefined()
  })

  it('lets in the style sheets of this very answer, whose nonce the page knows', async () => {
    await writeFile(join(folder, 'page/index.html'), '<meta nonce="STYLE_NONCE">')
    const load = async () => {
      const { body, headers } = await get('/', { Cookie: cookieOf(server) })
      // 16 random bytes make 24 characters in base64. If the page held no such nonce, the next
      // check would look for `nonce-undefined` and fail.
      const nonce = /^<meta nonce="([\w+/=]{24})">$/.exec(body)?.[1]
      expect(headers['content-security-policy']).toContain(`; style-src 'self' 'nonce-${nonce}';`)
      return nonce
    }
    // Two loads must differ, since a nonce that stays the same could be known in advance.
    expect(await load()).not.toBe(await load())
  })

  // The cookie is valid here, so only the path decides. Parsing the address turns `/../secret.txt`
  // into `/secret.txt`, which the page's folder lacks. `/..%2fsecret.txt` keeps its percent sign,
  // which no plain path may hold, and `/assets` is a folder that can't be read as a file.
  it.each([
    '/../secret.txt',
    '/assets/../../secret.txt',
    '/%2e%2e/secret.txt',
    '/..%2fsecret.txt',
    '/..\\secret.txt',
    '//secret.txt',
    '/assets',
    '/%00',
    '/missing.js',
  ])('finds nothing at %s', async (path) => {
    expect(await get(path, { Cookie: cookieOf(server) })).toMatchObject({ status: 404, body: 'Not Found' })
  })

  it('takes no other method', async () => {
    expect((await get('/', { Cookie: cookieOf(server) }, 'POST')).status).toBe(405)
    expect(await get('/', { Cookie: cookieOf(server) }, 'HEAD')).toMatchObject({ status: 200, body: '' })
  })
})

describe('requests', () => {
  it('answers each request on its own, with absent things left absent', async () => {
    const received: unknown[] = []
    // The handler puts the real function here when the slow request arrives. Messages of one
    // socket come in order, so this has happened by the time request 2 is answered.
    let finishSlow = () => {}
    server = await start({
      onRequest: async (channel, args) => {
        received.push(args)
        if (channel === 'slow') await new Promise<void>((resolve) => (finishSlow = resolve))
        if (channel === 'fails') throw new Error('No such table')
        return channel === 'nothing' ? undefined : { channel, left: undefined, chosen: null }
      },
    })
    const socket = await connect()
    const ask = (id: number, channel: string, args: object) =>
      socket.send(JSON.stringify({ id, channel, args }))
    ask(1, 'slow', { 1: 'second' })
    ask(2, 'fails', {})
    expect(await nextMessage(socket)).toEqual({ id: 2, error: 'No such table' })
    ask(3, 'nothing', {})
    // JSON leaves out an undefined value, so the reply holds nothing but its id. It is still sent,
    // or the page would wait on.
    expect(Object.keys(await nextMessage(socket))).toEqual(['id'])
    finishSlow()
    expect(await nextMessage(socket)).toStrictEqual({ id: 1, value: { channel: 'slow', chosen: null } })
    // Strict equality tells a missing argument from an undefined one: the first request has a
    // second argument and no first.
    expect(received).toStrictEqual([{ 1: 'second' }, {}, {}])
  })

  it('tells a handler, and whatever it calls later, which page asks', async () => {
    const asking: unknown[] = []
    server = await start({
      onRequest: async (_channel, _args, client) => {
        // A turn of the event loop passes first, so the asking page has to be remembered across
        // asynchronous steps.
        await new Promise(setImmediate)
        asking.push(askingClient() === client)
        askingClient()?.send('shell:ask', { id: 1 })
      },
    })
    const [first, second] = [await connect(), await connect()]
    // The second page asks nothing. Anything sent to it lands in the list and breaks the
    // comparison below.
    second.on('message', () => asking.push('the wrong page'))
    first.send(JSON.stringify({ id: 1, channel: 'pick', args: {} }))
    expect(await nextMessage(first)).toEqual({ event: 'shell:ask', payload: { id: 1 } })
    expect(asking).toEqual([true])
    expect(askingClient()).toBeNull()
  })

  it('carries a large reply', async () => {
    const rows = Array.from({ length: 100_000 }, (_, row) => ({ row, name: `Zoë ${row}`, note: null }))
    server = await start({ onRequest: async () => rows })
    const socket = await connect()
    socket.send(JSON.stringify({ id: 1, channel: 'rows', args: {} }))
    expect((await nextMessage(socket)).value).toEqual(rows)
  })

  it('sends the long lists inside a value piece by piece, and answers others in between', async () => {
    const rows = Array.from({ length: 30_000 }, (_, row) => ({ row, name: `Zoë ${row}` }))
    const value = { sets: [{ rows }, { rows: [] }], title: 'two' }
    server = await start({
      // Only the first list is marked for sending in pieces. The empty one travels inside the
      // value.
      onRequest: async (channel) =>
        channel === 'rows' ? { ...value, sets: [{ rows: writeInPieces([...rows]) }, { rows: [] }] } : channel,
    })
    const socket = await connect()
    const lists = new Map<string, unknown[]>()
    const answered: unknown[] = []
    socket.on('message', (data) => {
      const { id, standIn, piece, value } = JSON.parse(String(data))
      if (standIn) lists.set(standIn, [...(lists.get(standIn) ?? []), ...piece])
      else answered.push([id, putListsBack(value, lists)])
    })
    socket.send(JSON.stringify({ id: 1, channel: 'rows', args: {} }))
    socket.send(JSON.stringify({ id: 2, channel: 'meanwhile', args: {} }))
    await expect.poll(() => answered).toHaveLength(2)
    // The second request was sent later and is answered first, between two pieces of the 30,000
    // rows.
    expect(answered).toEqual([
      [2, 'meanwhile'],
      [1, value],
    ])
  })

  it('writes a long list no faster than the page reads it, so that other replies need not wait behind it', async () => {
    let written = 0
    // Counts the rows at the moment they are turned into JSON. The count is at least 1 and so
    // never stops the `&&`, and each row becomes 1,000 characters, about 60 MB in all.
    const row = { toJSON: () => ++written && 'x'.repeat(1000) }
    server = await start({ onRequest: async () => writeInPieces(Array(60_000).fill(row)) })
    const socket = await connect()
    socket.send(JSON.stringify({ id: 1, channel: 'rows', args: {} }))
    await once(socket, 'message')
    socket.pause()
    // The buffers on the way still take some pieces after the pause. The loop ends once 100 ms
    // pass without a new row, which means that the writer is waiting.
    let before: number
    do {
      before = written
      await pause(100)
    } while (written > before)
    expect(written).toBeLessThan(60_000)
    socket.resume()
    // Reading again sets the writer going, and the exact number shows that no row was written
    // twice.
    await expect.poll(() => written).toBe(60_000)
  })

  it.each([1, 2000])('says that %i rows are too large to show', async (length) => {
    // 2 ** 30 characters are more than the engine allows in one text, so `repeat` throws a
    // RangeError while the row is being written.
    const tooLong = { toJSON: () => 'x'.repeat(2 ** 30) }
    server = await start({ onRequest: async () => writeInPieces(Array(length).fill(tooLong)) })
    const socket = await connect()
    const errors: unknown[] = []
    socket.on('message', (data) => errors.push(JSON.parse(String(data)).error))
    socket.send(JSON.stringify({ id: 1, channel: 'rows', args: {} }))
    // Messages with pieces may come before and have no error, so only the latest one counts.
    await expect.poll(() => errors.at(-1)).toBe('The result is too large to show. Ask for fewer rows.')
  })

  it('takes a large first argument in pieces, each acknowledged, and leaves it unread', async () => {
    server = await start({
      onRequest: async (_, args) => [String(Buffer.concat(args[0] as Written<string>)), args[1]],
    })
    const socket = await connect()
    const pieces = new Map([
      [1, '{"name":"Zo'],
      [258, 'ë"}'],
    ])
    for (const [id, text] of pieces) {
      // The head is the id in four bytes, lowest first: 258 is 2 + 1 × 256 and becomes 2, 1, 0, 0.
      // An id above 255 shows that more than the first byte is read.
      socket.send(Buffer.concat([Buffer.of(id % 256, id >> 8, 0, 0), Buffer.from(text)]))
      expect(await nextMessage(socket)).toEqual({ id })
    }
    // The listed pieces become argument 0 in the order of their ids here, while `args` brings only
    // argument 1. The handler gets them as bytes, not as a parsed object.
    socket.send(JSON.stringify({ id: 300, channel: 'save', args: { 1: true }, pieces: [...pieces.keys()] }))
    expect(await nextMessage(socket)).toEqual({ id: 300, value: ['{"name":"Zoë"}', true] })
  })

  it('takes a long request as bytes, under the id that no piece has', async () => {
    server = await start({ onRequest: async (channel, args) => [channel, args] })
    const socket = await connect()
    const request = { id: 7, channel: 'keep', args: { 0: 'Zoë'.repeat(100_000) } }
    // Four zero bytes are the id 0, which marks the rest as a request and not as a piece. The name
    // repeated 100,000 times takes 400,000 bytes, because ë needs two.
    socket.send(Buffer.concat([Buffer.alloc(4), Buffer.from(JSON.stringify(request))]))
    expect(await nextMessage(socket)).toEqual({ id: 7, value: ['keep', request.args] })
  })

  // The third has a text as its id and the fourth a list as its arguments. The single byte is too
  // short to hold a head, so it is read as text and is no JSON.
  it.each([
    'no JSON',
    '[]',
    '{"id":"1","channel":"a","args":{}}',
    '{"id":1,"channel":"a","args":[]}',
    Buffer.of(1),
  ])('ends the connection after the malformed message %s', async (message) => {
    server = await start()
    const socket = await connect()
    socket.send(message)
    expect((await once(socket, 'close'))[0]).toBe(1008)
  })

  it('outlives a page that goes away before its answer', async () => {
    let answerLate = () => {}
    const onDisconnect = vi.fn<PageServerOptions['onDisconnect']>()
    server = await start({
      onRequest: (channel) =>
        channel === 'late'
          ? new Promise((resolve) => (answerLate = () => resolve('late')))
          : Promise.resolve(channel),
      onDisconnect,
    })
    const leaving = await connect()
    leaving.send(JSON.stringify({ id: 1, channel: 'late', args: {} }))
    leaving.send(JSON.stringify({ id: 2, channel: 'here', args: {} }))
    // This reply proves that the late request has arrived too, since it was sent first.
    await nextMessage(leaving)
    leaving.terminate()
    // The server must have noticed the departure before the late answer and the event are tried on
    // the closed page.
    await expect.poll(() => onDisconnect).toHaveBeenCalledOnce()
    answerLate()
    onDisconnect.mock.calls[0]?.[0].send('app:fullScreenChanged', true)

    const staying = await connect()
    staying.send(JSON.stringify({ id: 1, channel: 'here', args: {} }))
    expect(await nextMessage(staying)).toEqual({ id: 1, value: 'here' })
    // The page that left is no longer counted.
    expect(server.clients.size).toBe(1)
  })
})

describe('the port', () => {
  it('stays the same from start to start, and another program only borrows it', async () => {
    const first = await start()
    await first.close()
    const again = await start()
    expect(again).toMatchObject({ address: first.address })
    // The address outlives a start, the secrets don't.
    expect(again.cookie.value).not.toBe(first.cookie.value)
    await again.close()

    // While this server holds the port, the next start moves to a free one but leaves the kept
    // number in its file. The last start can therefore return to the first address.
    const other = createServer().listen(Number(new URL(first.address).port), '127.0.0.1')
    await once(other, 'listening')
    const elsewhere = await start()
    expect(elsewhere.address).not.toBe(first.address)
    await elsewhere.close()
    other.close()
    // The port is free only after this event; starting sooner could find it still taken.
    await once(other, 'close')
    expect((await start()).address).toBe(first.address)
  })

  // 80 and 99999 are numbers, but outside the range from 20,000 to 32,000. The file must then hold
  // the port that is really in use.
  it.each(['', 'nonsense', '80', '99999'])('is chosen anew when its file holds "%s"', async (content) => {
    const file = join(folder, 'data/page-port')
    await mkdir(join(folder, 'data'))
    await writeFile(file, content)
    const { address } = await start()
    expect(await readFile(file, 'utf8')).toBe(new URL(address).port)
  })

  it('names the folder that cannot be used', async () => {
    // A file stands where the folder should be. The message has to name the path, so that the user
    // knows which one to mend.
    await expect(start({ dataFolder: join(folder, 'secret.txt') })).rejects.toThrow(
      /data folder .*secret\.txt/,
    )
    await expect(start({ pageFolder: join(folder, 'nowhere') })).rejects.toThrow(
      /page is missing from .*nowhere/,
    )
  })
})
