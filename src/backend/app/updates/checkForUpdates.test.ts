/*
 * Runs the update check against a local HTTP server that is started for each case and closed after
 * it. The `check` helper answers with a given text and status, or not at all to bring about a
 * timeout. The cases cover a full successful result, the choice of download by platform, and the
 * failures with their messages.
 */
import { createServer, type Server } from 'node:http'
import { afterEach, expect, test } from 'vitest'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'
import { checkForUpdates, type UpdateCheckOptions } from './checkForUpdates'

let server: Server | undefined

afterEach(() => {
  // `close` only stops new connections; a request left unanswered would stay open without this
  // call.
  server?.closeAllConnections()
  server?.close()
})

/** Checks against a web site that answers this text; null never answers. */
const check = async (answer: string | null, options: UpdateCheckOptions & { status?: number } = {}) => {
  server = createServer((_, response) => {
    if (answer !== null) response.writeHead(options.status ?? 200).end(answer)
  })
  const port = await listenLocally(server)
  // The options are spread last, so a case can replace the platform or even the address, as the
  // one for an unreachable server does.
  return checkForUpdates({ manifestUrl: `http://127.0.0.1:${port}/`, platform: 'linux', ...options })
}

test('a newer version is told with its notes and its download', async () => {
  // The version and the download address come back trimmed. Blank notes and the number are left
  // out, but the note that stays keeps its spaces.
  const manifest = {
    version: ' 2027.1 ',
    releaseDate: '',
    releaseNotes: [' Faster ', '', 7, '  '],
    downloads: { downloadPage: ' https://example.org/all ' },
  }
  expect(await check(JSON.stringify(manifest))).toEqual({
    ok: true,
    currentVersion: '2026-12-12',
    latestVersion: '2027.1',
    updateAvailable: true,
    releaseDate: '',
    releaseNotes: [' Faster '],
    downloadUrl: 'https://example.org/all',
    downloadLabel: 'Open Download Page',
    checkedAt: expect.any(String),
  })
})

test.each([
  ['darwin', 'arm64', {}, 'https://arm'],
  ['darwin', 'arm64', { macArm64: 'HTTPS://arm' }, 'https://intel'],
  ['darwin', 'x64', {}, 'https://intel'],
  ['win32', 'arm64', {}, 'https://win'],
  ['win32', 'x64', { winX64: 'http://win' }, 'https://tessarel.example/downloads'],
  ['linux', 'x64', {}, 'https://tessarel.example/downloads'],
])('on %s %s with %j the download is %s', async (platform, arch, change, url) => {
  // `change` replaces one of three good addresses. When the one for Apple silicon is not accepted,
  // the Intel build takes its place; for Windows the general download page does. Version `1`
  // counts as older than the current one, yet the download is still given.
  const downloads = { macArm64: 'https://arm', macX64: 'https://intel', winX64: 'https://win', ...change }
  const result = await check(JSON.stringify({ version: '1', downloads }), { platform, arch })
  expect(result).toMatchObject({ ok: true, updateAvailable: false, downloadUrl: url })
})

test.each([
  ['[]', {}, 'Update manifest is missing a valid version number.'],
  ['{ "version": 7 }', {}, 'Update manifest is missing a valid version number.'],
  ['{ "version": "9" }', { status: 404 }, 'Update server returned HTTP 404.'],
  ['<html>', {}, /JSON/],
  [null, { timeoutMs: 50 }, 'Timed out while checking for updates. Please check your internet connection.'],
  ['', { manifestUrl: 'http://127.0.0.1:1/' }, 'Could not reach the update server.'],
])('the answer %j with %j fails: %s', async (answer, options, error) => {
  // The error is matched as a pattern because the JSON parser's message depends on the runtime; a
  // plain string given here is read as a pattern too.
  expect(await check(answer, options)).toEqual({
    ok: false,
    currentVersion: '2026-12-12',
    updateAvailable: false,
    releaseNotes: [],
    checkedAt: expect.any(String),
    error: expect.stringMatching(error),
  })
})
