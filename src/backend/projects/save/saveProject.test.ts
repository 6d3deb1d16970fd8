/*
 * Exercises saving and previewing from end to end, with stores and files in isolated storage. The
 * tests fill the stores through start, save, and then look at the returned result and at the file
 * on disk. They cover what is stripped from connections, what the audit refuses, that a failure
 * leaves the target file alone, and how worksheets travel with and without their rows.
 */
import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { validateWorkbook } from '@/backend/projects/read/readRecords'
import { INSIGHT, QUERY, SERVER, startProjects, WORKBOOK } from '@/backend/projects/testing/testProjects'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { getWorkbookPath } from '@/backend/worksheets/workbookFiles'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'

isolateStorage()

/**
 * The connection has the ID "c" in the tests below. With the defaults the project can be saved, so
 * a test changes just the part it is about.
 */
const start = async (profile: Partial<ConnectionProfileInput> = {}, sql = 'SELECT 1') => {
  const projects = startProjects()
  await projects.services.connectionStore.save({ ...SERVER, ...profile })
  await projects.services.savedQueryStore.save({ ...QUERY, sql })
  return projects
}

test('a connection travels without its user, its secrets and its place on this machine', async () => {
  // The user name sits in the tunnel host, the tunnel user and the key path, and below in the
  // connection itself. Port 0 is invalid and has to come out as 22.
  const sshTunnel = {
    enabled: true,
    host: 'jane@jump',
    port: 0,
    username: 'jane',
    privateKeyPath: '/keys/jane',
  }
  const { save, read, services, folder } = await start({
    username: 'jane',
    password: 'tiger-lily',
    sshTunnel,
  })
  // The file lies in the project folder, which gives the hint "./Orders.XLSX". Its three
  // characters are the expected size of 3, and the extension is lowercased only in the hint.
  const filePath = join(folder, 'Orders.XLSX')
  writeFileSync(filePath, 'abc')
  await services.connectionStore.save({
    id: 'f',
    name: 'Orders',
    type: 'excel',
    filePath,
    database: filePath,
  })
  // Stored but not requested: neither its ID nor its favorite may reach the file, which is why one
  // favorite is counted and not two.
  await services.connectionStore.save({ ...SERVER, id: 'other' })
  const favoritesByConnection = {
    c: [{ kind: 'table' as const, id: 't' }],
    other: [{ kind: 'table' as const, id: 'u' }],
  }

  // "f" is given twice and "gone" does not exist, so two connections remain. The first of them
  // also lends the project its name.
  expect(await save({ connectionIds: ['f', 'c', 'f', 'gone'], favoritesByConnection })).toMatchObject({
    ok: true,
  })
  const file = read()
  expect(file).toMatchObject({
    name: 'Orders',
    summaryCounts: { connections: 2, savedQueries: 1, favorites: 1 },
  })
  expect(file.payload.connections).toMatchObject([
    {
      database: 'Orders.XLSX',
      fileHint: { relativePathHint: './Orders.XLSX', fileExtension: 'xlsx', fileSizeBytes: 3 },
    },
    { host: 'db1', sshTunnel: { enabled: true, host: 'jump', port: 22 } },
  ])
  // Searches the whole text, so a leak in an unexpected field or in an object key fails as well.
  for (const text of ['jane', 'tiger-lily', folder, 'other']) expect(JSON.stringify(file)).not.toContain(text)
})

// The first row combines the user part of a URL with an escaped key, as %77 is "w". The fourth has
// no credentials and must keep its blank after the semicolon. In the last nothing remains, so the
// host is absent.
test.each([
  ['postgres://jane:pw@db1:5432/s?ssl=1&pass%77ord=x&app=a', 'postgres://db1:5432/s?ssl=1&app=a'],
  ['scott/tiger@db1', 'db1'],
  ['Server=db1; User Id=sa;Password=x', 'Server=db1'],
  ['Server=db1; Port=1', 'Server=db1; Port=1'],
  ['password=x', undefined],
])('the host %s travels as %s', async (host, written) => {
  const { save, read } = await start({ host })
  await save()
  expect(read().payload.connections[0]?.host).toBe(written)
})

/**
 * Joined at run time, so the complete header does not occur literally in this source.
 */
const KEY_BLOCK = ['-----BEGIN RSA', 'PRIVATE KEY-----'].join(' ')

// The quote and the backslash in the first password are escaped in JSON, so the audit has to find
// it in spite of that. In the last row the user name equals the tunnel host, a field that does
// travel.
test.each([
  ['a local secret value', { password: 'p"w\\d1' }, "SELECT 'p\"w\\d1'"],
  ['private key PEM', {}, `-- ${KEY_BLOCK}`],
  ['potential API key', {}, `SELECT 1\n${'sk'}-${'a'.repeat(24)}`],
  ['raw OS home directory', { database: '/home/jane/sales.fdb' }, ''],
  [
    'a connection username',
    { username: 'jump', sshTunnel: { enabled: true, host: 'jump', port: 22, username: '' } },
    '',
  ],
])('the audit finds %s, and nothing is written', async (finding, profile, sql) => {
  const { save, filePath } = await start(profile, sql)
  expect(await save()).toEqual({ ok: false, error: expect.stringContaining(`Export aborted: ${finding}`) })
  // writeProject comes before replaceFile in saveProject, so a rejected export does not get as far
  // as creating the file.
  expect(existsSync(filePath)).toBe(false)
})

// This key belongs to no connection. It is found because the keys of the cloud providers are
// collected along with the secrets of the connections.
test("the assistant's keys are sought too", async () => {
  const { save, services } = await start({}, '-- own-key-1')
  await services.secretStore.setSecret('ai:grok:apiKey', 'own-key-1')
  expect(await save()).toMatchObject({ error: expect.stringContaining('a local secret value') })
})

// Such words can stand in a project for other reasons: "connections" is a key of the payload and
// "local" the fallback environment. Finding one of them must not block the export.
test.each(['postgres', 'local', 'sales', 'connections'])(
  'the user and password "%s" can save a project',
  async (word) => {
    const { save } = await start({ username: word, password: word })
    expect(await save()).toMatchObject({ ok: true })
  },
)

test('what could not be opened is not saved', async () => {
  const { save, services, filePath } = await start()
  // The insight store accepts this key, so it is the export that has to refuse it.
  const fieldOverrides = Object.fromEntries([['constructor', {}]])
  await services.insightStore.save({ ...INSIGHT, encoding: { y: [] }, filters: [], fieldOverrides })
  expect(await save()).toMatchObject({ error: expect.stringContaining('unsafe key "constructor"') })
  expect(existsSync(filePath)).toBe(false)
})

test('a full disk leaves the old project whole', async () => {
  const { save, filePath } = await start()
  writeFileSync(filePath, 'old')
  // Opened only to reach the prototype that file handles share, since node:fs/promises does not
  // export their class. The mock then affects handles opened later, and therefore has to be
  // restored after the test. writeFileSync above does not go through it.
  const handle = await open(filePath)
  const writeFile = vi
    .spyOn(Object.getPrototypeOf(handle), 'writeFile')
    .mockRejectedValue(new Error('ENOSPC'))
  onTestFinished(() => writeFile.mockRestore())
  await handle.close()
  expect(await save()).toEqual({ ok: false, error: 'ENOSPC' })
  // The failed write must not have touched the target, not even by truncating it.
  expect(readFileSync(filePath, 'utf8')).toBe('old')
})

test('without a path the user is asked, and may cancel', async () => {
  const { save, desktop, folder } = await start()
  // No choice is queued for the dialog yet, which counts as canceling and carries no error.
  expect(await save({ filePath: undefined })).toEqual({ ok: false, canceled: true })
  desktop.choices.push(join(folder, 'plan'))
  // The chosen path was "plan", so the extension has been added on the way.
  expect(await save({ filePath: undefined })).toMatchObject({ fileName: 'plan.omproj' })
  expect(await save({ connectionIds: ['gone'] })).toMatchObject({
    error: expect.stringContaining('Select at least one'),
  })
})

test('worksheets travel as saved, on request without their rows, and the preview knows their size', async () => {
  const { save, read, services, workbench, filePath } = await start()
  const text = (value: string) => ({ kind: 'string', value })
  // Column 0 comes from the database, with the header in row 0 and two data rows below. Column 1
  // belongs to the user: a formula with a cached result and a typed value.
  const cells = {
    '0:0': { value: text('Name'), isSourceCell: true },
    '1:0': { value: text('Ada'), isSourceCell: true, format: { bold: true } },
    '2:0': { value: text('Bob'), isSourceCell: true },
    '1:1': { formula: { raw: '=A2', cached: text('Ada') } },
    '2:1': { value: text('typed') },
  }
  const range = { startRow: 0, endRow: 2, rowCount: 2, startCol: 0, endCol: 0 }
  const sourceBinding = { ...range, hasHeaderRow: true, columns: [], totalAvailableRows: 9 }
  const workbook = validateWorkbook({ ...WORKBOOK, sheets: [{ cells, sourceBinding }] }, 0)
  await services.worksheetStore.save(workbook, 'w')
  // A draft must not travel, so the preview still counts one worksheet.
  await services.worksheetStore.saveDraft(workbook, 'draft')

  // The order matters: false comes last, so the file read after the loop is the one without rows.
  for (const includeWorksheetSnapshots of [true, false]) {
    // The preview uses the name "Preview" in its estimate. Saving under the same name makes the
    // sizes comparable to the byte.
    await save({ name: 'Preview', includeWorksheetSnapshots })
    const preview = await workbench.project.exportPreview({ includeWorksheetSnapshots })
    expect(preview.estimatedBytes).toBe(statSync(filePath).size)
    expect(preview.perConnectionCounts).toMatchObject({ c: { worksheets: 1, savedQueries: 1 } })
  }
  const [sheet] = read().payload.worksheets.flatMap(({ sheets }) => sheets)
  // The header stays and "1:0" keeps its format without the value, while "2:0" disappears because
  // nothing but its value was there. The cached result of the formula is emptied too, as it
  // repeats "Ada" from a row.
  expect(sheet?.cells).toEqual({
    '0:0': cells['0:0'],
    '1:0': { isSourceCell: true, format: { bold: true } },
    '1:1': { formula: { raw: '=A2', cached: { kind: 'empty' } } },
    '2:1': cells['2:1'],
  })
  // The range shrinks to the header row: endRow goes from 2 to 0 and rowCount from 2 to 0.
  expect(sheet?.sourceBinding).toEqual({
    ...range,
    endRow: 0,
    rowCount: 0,
    hasHeaderRow: true,
    columns: [],
    truncated: false,
  })
})

test('the audit names the item that holds the secret, also as a category, but no secret', async () => {
  const { save, services } = await start({ password: 'tiger-lily' })
  const insight = { ...INSIGHT, encoding: { y: [] }, filters: [] }
  // Here the secret is an object key, not a value, so the audit must look at keys as well.
  const colorConfig = { seriesColors: { 'tiger-lily': '#ffffff' } }
  await services.insightStore.save({ ...insight, encoding: { y: [], colorConfig } })
  expect(await save()).toMatchObject({ error: expect.stringMatching(/It is in the insight "Bars"\.$/) })
  await services.insightStore.save({ ...insight, name: 'My tiger-lily' })
  // Naming the insight would now print the secret itself, so the message only says where it is.
  expect(await save()).toMatchObject({ error: expect.stringMatching(/It is in the name of one insight\.$/) })
})

test('what is too large is not written, and the way out is named', async () => {
  const { save, services, filePath } = await start()
  // One cell of 51 * 1024 * 1024 = 53,477,376 characters goes over the limit. It is a source cell,
  // so leaving out the rows removes it and the last save succeeds.
  const value = { kind: 'string', value: 'x'.repeat(51 * 1024 * 1024) }
  const cells = { '1:0': { value, isSourceCell: true } }
  const range = { startRow: 0, endRow: 1, rowCount: 1, startCol: 0, endCol: 0 }
  const sourceBinding = { ...range, hasHeaderRow: true, columns: [], totalAvailableRows: 1 }
  const workbook = validateWorkbook({ ...WORKBOOK, sheets: [{ cells, sourceBinding }] }, 0)
  await services.worksheetStore.save(workbook, workbook.id)
  expect(await save()).toMatchObject({ error: expect.stringContaining('Uncheck "Include cached') })
  expect(existsSync(filePath)).toBe(false)
  expect(await save({ includeWorksheetSnapshots: false })).toMatchObject({ ok: true })
})

test('a worksheet that cannot be read is named, and the rest is saved', async () => {
  const { save, read, services } = await start()
  for (const [id, name] of [
    ['w1', 'Whole'],
    ['w2', 'Damaged'],
  ] as const)
    await services.worksheetStore.save(validateWorkbook({ ...WORKBOOK, id, name }, 0), id)
  // Cuts the JSON off in the middle, after the worksheet was saved properly. Its name is still
  // known from the list, so the result can report it.
  writeFileSync(getWorkbookPath('w2', false), '{"id": "w2", "she')
  expect(await save()).toMatchObject({ ok: true, damagedWorksheets: ['Damaged'] })
  expect(read().payload.worksheets).toMatchObject([{ name: 'Whole' }])
})
