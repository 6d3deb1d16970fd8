/*
 * Feeds whole project files, as text, to validateProjectFileJson and looks at what comes back. The
 * first test covers refusals and their codes, the second the checksum, and the others what is
 * kept, replaced or left out of a file that is accepted. projectText builds a file from payload
 * parts and, as its second argument, changes to the members around the payload.
 */
import { expect, test } from 'vitest'
import { InsightStore } from '@/backend/insights/insightStore'
import { computeProjectContentHash } from '@/backend/projects/format/projectDocument'
import {
  INSIGHT,
  projectText,
  QUERY,
  SERVER,
  SOURCE,
  WORKBOOK,
} from '@/backend/projects/testing/testProjects'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { validateProjectFileJson } from './validateProject'

isolateStorage()

/**
 * Spoils single members of one connection, so that the refusal can be traced to them.
 */
const withConnection = (more: object) => projectText({ connections: [{ ...SERVER, ...more }] })

/**
 * latin1 writes each character as one byte, so '\xFF\xD8\xFF' becomes the bytes FF D8 FF; UTF-8
 * would make two bytes of each. Padding with spaces brings the data to exactly size bytes.
 */
const base64 = (start: string, size = 12) => Buffer.from(start.padEnd(size), 'latin1').toString('base64')
/**
 * The bytes start as a JPEG does although mimeType says PNG. The last test relies on this: it
 * expects 'image/jpeg', so the bytes decide.
 */
const IMAGE = {
  mimeType: 'image/png',
  width: 1,
  height: 1,
  sha256: 'A'.repeat(64),
  dataBase64: base64('\xFF\xD8\xFF'),
}
const withImage = (more: object, key = 'k') =>
  projectText({ bundledBackgrounds: { [key]: { ...IMAGE, ...more } } })
/**
 * One holds 1,400,000 bytes, so the four in the table make 5,600,000 and pass 5 MB only together.
 */
const LARGE_IMAGE = { ...IMAGE, dataBase64: base64('\xFF\xD8\xFF', 1_400_000) }

/**
 * Throwing narrows the result for the caller and shows the refusal's message when a test fails.
 */
const read = (text: string) => {
  const result = validateProjectFileJson(text)
  if (!result.ok) throw new Error(result.error)
  return result
}

// Many rows share INVALID_SCHEMA, so a piece of the message tells which check refused the file.
// "__proto__" is written as JSON text, because in an object literal it would set the prototype and
// not a key. The 5001 zeros are no saved queries either, so the item limit must be checked before
// the entries are read. A type of { toString: 1 } makes sure that the message can be built from a
// value String can't convert.
test.each([
  ['is empty', 'INVALID_JSON', '\uFEFF  '],
  ['not valid JSON', 'INVALID_JSON', '{'],
  ['root must be', 'INVALID_SCHEMA', '[]'],
  ['nested too deeply', 'INVALID_SCHEMA', `${'['.repeat(20_000)}${']'.repeat(20_000)}`],
  ['unsafe key "__proto__"', 'SECURITY_VIOLATION', '{"a":[{"__proto__":1}]}'],
  ['Unrecognized project format', 'INVALID_SCHEMA', projectText({}, { format: 'other' })],
  ['valid schemaVersion', 'INVALID_SCHEMA', projectText({}, { schemaVersion: '1' })],
  ['(format v2)', 'UNSUPPORTED_VERSION', projectText({}, { schemaVersion: 2 })],
  ['schema version v0', 'UNSUPPORTED_VERSION', projectText({}, { schemaVersion: 0 })],
  ['must be false', 'SECURITY_VIOLATION', projectText({}, { credentialsIncluded: 'false' })],
  ['more than 100 connections', 'INVALID_SCHEMA', projectText({ connections: Array(101).fill(SERVER) })],
  ['invalid types', 'INVALID_SCHEMA', projectText({ libraryGroupsByConnection: null })],
  ['item limit', 'INVALID_SCHEMA', projectText({ savedQueries: Array(5001).fill(0) })],
  ['forbidden field "UserName"', 'SECURITY_VIOLATION', withConnection({ more: [{ UserName: '' }] })],
  ['#1 is missing a valid id', 'INVALID_SCHEMA', withConnection({ id: 'federation:sandbox' })],
  ['unsupported data source type', 'INVALID_SCHEMA', withConnection({ type: { toString: 1 } })],
  ['invalid port', 'INVALID_SCHEMA', withConnection({ port: null })],
  ['invalid authMode', 'INVALID_SCHEMA', withConnection({ authMode: null })],
  ['sshTunnel structure', 'INVALID_SCHEMA', withConnection({ sshTunnel: { enabled: false } })],
  ['originalFileName', 'INVALID_SCHEMA', withConnection({ fileHint: { originalFileName: '..' } })],
  ['invalid kind "macro"', 'INVALID_SCHEMA', projectText({ savedQueries: [{ ...QUERY, kind: 'macro' }] })],
  ['valid source', 'INVALID_SCHEMA', projectText({ insights: [{ ...INSIGHT, source: [] }] })],
  ['has an invalid id', 'INVALID_SCHEMA', projectText({ worksheets: [{ ...WORKBOOK, id: '../w' }] })],
  [
    'invalid cells map',
    'INVALID_SCHEMA',
    projectText({ worksheets: [{ ...WORKBOOK, sheets: [{ cells: [] }] }] }),
  ],
  ['key "../k" is invalid', 'SECURITY_VIOLATION', withImage({}, '../k')],
  ['local path field "localPath"', 'SECURITY_VIOLATION', withImage({ localPath: '' })],
  ['disallowed MIME type', 'SECURITY_VIOLATION', withImage({ mimeType: 'image/svg+xml' })],
  ['invalid base64', 'INVALID_SCHEMA', withImage({ dataBase64: 'AA=A' })],
  ['active SVG/HTML', 'SECURITY_VIOLATION', withImage({ dataBase64: base64('<svg>') })],
  ['magic-byte', 'INVALID_SCHEMA', withImage({ dataBase64: base64('GIF89a') })],
  ['invalid dimensions', 'INVALID_SCHEMA', withImage({ width: 12.5 })],
  ['5 MB total', 'TOO_LARGE', projectText({ bundledBackgrounds: { ...Array(4).fill(LARGE_IMAGE) } })],
])('a file is refused: %s (%s)', (message, errorCode, text) => {
  // A refusal has to come back as a value; an error thrown by the reader would fail the row.
  expect(validateProjectFileJson(text)).toEqual({
    ok: false,
    errorCode,
    error: expect.stringContaining(message),
  })
})

test('the checksum is about the payload as it was written, and never refuses a file', () => {
  // The stray favorite is dropped on reading, so a checksum taken from the cleaned payload would
  // not match.
  const payload = {
    savedQueries: [QUERY],
    connections: [SERVER],
    favoritesByConnection: { c: [{ kind: 'stray' }] },
  }
  const statusOf = (integrity: object, written = payload) =>
    read(projectText(written, { integrity })).integrityStatus
  // Upper case and surrounding spaces must not count as a difference.
  const integrity = {
    algorithm: 'sha256',
    contentHash: ` ${computeProjectContentHash(payload).toUpperCase()} `,
  }
  expect(statusOf(integrity)).toBe('verified')
  // Getting a status at all shows that the changed file was still accepted, since read throws on a
  // refusal.
  expect(statusOf(integrity, { ...payload, savedQueries: [] })).toBe('modified')
  // A checksum under another algorithm name is treated as if there were none.
  expect(statusOf({ ...integrity, algorithm: 'md5' })).toBe('missing')
})

test('sound insights come through unchanged', async () => {
  const { workbench } = createTestPage()
  // The sample packs supply real insights, so a shape that lacks a member they use makes the
  // comparison below fail.
  for (const pack of ['zozorud', 'financial-banking']) await workbench.samples.open(pack)
  const insights = new InsightStore().listAll()
  expect(read(projectText({ insights })).project.payload.insights).toEqual(insights)
})

test('a choice that no view knows does not get into an insight, however deep it lies', () => {
  // Only keys are searched for this word, so as a value it gets past the structure check. Every
  // plain object also inherits a member of this name, so a lookup by `in` or by index would take
  // it for a known choice.
  const odd = 'constructor'
  const y = [{ field: 'Total', aggregation: odd, format: { style: odd, decimals: 1e9 } }]
  // Metric 'a' is lost through its unknown source kind. Metric 'b' stays, but its static target
  // has no number and turns into 'none'.
  const definition = {
    source: SOURCE,
    encoding: { y, colorConfig: { paletteId: odd, seriesColors: { East: odd } } },
    filters: [{ field: 'Total', operator: odd }],
    mapConfig: { mode: odd, viewport: { streetCenter: [0, 91] } },
    decompConfig: { explainByFields: [{ field: 'Day', dateBucket: odd }] },
    scorecardConfig: {
      metrics: [
        { id: 'a', actualSource: { kind: odd } },
        { id: 'b', actualSource: { kind: 'primary_dataset' }, targetBinding: { kind: 'static', value: odd } },
      ],
    },
  }
  // The same definition is used for the tiles, which must be cleaned as thoroughly as the insight
  // around them.
  const tiles = ['bar', odd].map((visualType) => ({ ...definition, visualType, layout: {} }))
  const [insight] = read(projectText({ insights: [{ ...INSIGHT, ...definition, tiles }] })).project.payload
    .insights
  // Searching the JSON text finds a leftover at any depth. 1e9 is written there as 1000000000.
  expect(JSON.stringify(insight)).not.toMatch(/constructor|streetCenter|1000000000/)
  for (const kept of [insight, insight?.tiles?.[0]]) {
    expect(kept).toMatchObject({
      encoding: { y: [{ field: 'Total' }] },
      scorecardConfig: { metrics: [{ id: 'b', targetBinding: { kind: 'none' } }] },
    })
  }
})

test('members of the wrong kind, and stray entries, are left behind', () => {
  // String(hostile) would throw, as toString is no function and valueOf returns the object itself.
  const hostile = { toString: 1 }
  const tile = { id: 't', visualType: 'bar', source: SOURCE, encoding: { y: [null] }, layout: {} }
  const group = { id: 'g', connectionId: 'c', category: 'tables', name: 'G' }
  // 'sales..2024.csv' must be accepted although it contains two dots; the refusal table has '..'
  // alone as a file name.
  const { payload, name } = read(
    projectText({
      connections: [
        { ...SERVER, database: hostile, readOnly: 'no', fileHint: { originalFileName: 'sales..2024.csv' } },
      ],
      insights: [
        {
          ...INSIGHT,
          description: hostile,
          mapConfig: { locationField: hostile },
          tiles: [null, { ...tile, layout: 1 }, tile],
        },
      ],
      favoritesByConnection: { c: [{ kind: 'stray', id: 'x' }] },
      tableViewPrefs: [{ connectionId: 'c', tableFullName: 't', pref: {} }],
      libraryGroupsByConnection: { c: [group, 7, { ...group, id: 'h' }] },
      bundledBackgrounds: { k: IMAGE },
    }),
  ).project
  expect(name).toBe('Untitled Project')
  expect(JSON.stringify(payload)).not.toMatch(/toString|readOnly|stray|tableFullName/)
  // toMatchObject compares array lengths, so null and the tile with layout 1 are both gone and
  // only the sound tile is left.
  expect(payload.insights[0]?.tiles).toMatchObject([{ id: 't', encoding: { y: [] } }])
  // The 7 between the groups leaves no gap in the order: the second group gets 1, not 2.
  expect(payload.libraryGroupsByConnection?.c).toMatchObject([{ sortOrder: 0 }, { sortOrder: 1 }])
  // The id comes from the map key, and 12 is the default size in base64.
  expect(payload.bundledBackgrounds?.k).toMatchObject({ id: 'k', mimeType: 'image/jpeg', sizeBytes: 12 })
})
