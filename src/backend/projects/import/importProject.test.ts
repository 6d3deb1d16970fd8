/*
 * Runs whole imports on stores in an isolated directory and checks what they leave behind, as a
 * copy or as a merge. The tests write a project file through the helpers of startProjects, import
 * it, and then read the stores. A kill is imitated at connectionStore.importAll, the step at which
 * the connections appear: a mock in its place looks at the stores or starts the cleanup of the
 * next start. Other tests let a late step fail and compare the storage with its former state.
 */
import { once } from 'node:events'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, onTestFinished, test, vi } from 'vitest'
import { InsightStore } from '@/backend/insights/insightStore'
import { validateWorkbook } from '@/backend/projects/read/readRecords'
import {
  INSIGHT,
  QUERY,
  SERVER,
  SOURCE,
  startProjects,
  WORKBOOK,
} from '@/backend/projects/testing/testProjects'
import { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { readJson } from '@/backend/worksheets/workbookFiles'
import { removeUnfinishedImport } from './unfinishedImport'

// The tests reuse ids such as 'c' and 'q' and compare whole lists, so none may see what another
// has stored.
isolateStorage()

/**
 * Instances apart from those in the services, so what they find has come through the storage.
 */
const [queryStore, insightStore] = [new SavedQueryStore(), new InsightStore()]

/**
 * The project file's connection as it is stored here, with a sign-in. It has the same id, so a
 * merge finds it by that unless a test changes one of them.
 */
const SIGNED_IN = {
  ...SERVER,
  authMode: 'sql',
  username: 'jane',
  password: 'tiger-lily',
  encryptTls: true,
} as const
const TUNNEL = { enabled: true, host: 'jump', port: 22 }
/**
 * Has two links that an import must follow: one to an insight, and one within its source to a
 * saved query.
 */
const TILE = { id: 't', visualType: 'bar', sourceInsightId: 'i', source: SOURCE, encoding: {}, layout: {} }
const GROUP = { id: 'g', connectionId: 'c', category: 'insights', name: 'Mine' }

const makeImage = async () => {
  const png = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'teal' } })
    .png()
    .toBuffer()
  return {
    mimeType: 'image/png',
    width: 8,
    height: 8,
    sha256: '0'.repeat(64),
    dataBase64: png.toString('base64'),
  }
}

/**
 * Links each kind of item to others, with a few loose ends on purpose: the query 'orphan' belongs
 * to a connection that isn't in the file, and a favorite and a drill target name items that aren't
 * there either.
 */
const makeWork = async () => ({
  savedQueries: [QUERY, { ...QUERY, id: 'orphan', connectionId: 'elsewhere' }],
  insights: [
    { ...INSIGHT, id: 'd', visualType: 'dashboard', tiles: [TILE], updatedAt: '2026-03' },
    {
      ...INSIGHT,
      updatedAt: '2026-02',
      background: { kind: 'custom', customAssetId: 'photo' },
      scorecardConfig: {
        metrics: [
          {
            id: 'm',
            actualSource: { kind: 'worksheet_cell', worksheetId: 'w', cellA1: 'A1' },
            drillTarget: { kind: 'insight', insightId: 'not-in-the-file' },
          },
        ],
      },
    },
  ],
  worksheets: [WORKBOOK],
  favoritesByConnection: {
    c: [
      { kind: 'insight', id: 'i' },
      { kind: 'table', id: 'dbo.t' },
      { kind: 'worksheet', id: 'gone' },
    ],
  },
  libraryGroupsByConnection: { c: [GROUP] },
  libraryAssignmentsByConnection: {
    c: [{ connectionId: 'c', category: 'insights', itemKey: 'i', groupId: 'g' }],
  },
  bundledBackgrounds: { photo: await makeImage() },
})

test('a copy has new ids, and all its links follow them', async () => {
  const { bringIn, services, save, read } = startProjects()
  await services.connectionStore.save(SIGNED_IN)
  const result = await bringIn(await makeWork())
  const [id = ''] = result.importedConnectionIds
  // Two queries and three favorites go in, but one and two arrive: the orphan and the favorite of
  // the worksheet 'gone' are dropped.
  expect(result).toMatchObject({
    connections: [{ name: 'Sales (Imported)', hasStoredPassword: false }],
    connectionsRequiringCredentials: [id],
    summaryCounts: {
      savedQueries: 1,
      insights: 2,
      dashboards: 1,
      worksheets: 1,
      favorites: 2,
      libraryGroups: 1,
    },
  })
  const [query] = queryStore.list(id)
  // The dashboard is expected first because it was updated later, in 2026-03 against 2026-02.
  const [dashboard, insight] = insightStore.list(id)
  const [workbook] = await services.worksheetStore.list(id)
  const [image] = services.backgroundStore.list()
  // A UUID has 36 characters, while the ids in the file have a single letter, so the length tells
  // that each one is new.
  expect([id, query?.id, insight?.id, workbook?.id].map((own) => own?.length)).toEqual([36, 36, 36, 36])
  expect(dashboard?.tiles).toMatchObject([
    { sourceInsightId: insight?.id, source: { savedQueryId: query?.id } },
  ])
  // The link to an insight outside the file keeps its id, since there is no new one to put in its
  // place.
  expect(insight).toMatchObject({
    background: { customAssetId: image?.id },
    scorecardConfig: {
      metrics: [
        { actualSource: { worksheetId: workbook?.id }, drillTarget: { insightId: 'not-in-the-file' } },
      ],
    },
  })
  // A table is named by 'dbo.t' and not by an id of the import, so this favorite stays as it is.
  expect(result.remappedFavoritesByConnection[id]?.map((ref) => ref.id)).toEqual([insight?.id, 'dbo.t'])
  expect(services.libraryStore.getState(id).assignments).toMatchObject([{ itemKey: insight?.id }])
  // The first copy has taken the name "Sales (Imported)", so the next one gets a number.
  expect((await bringIn({})).connections).toMatchObject([{ name: 'Sales (Imported 2)' }])

  // Exports the copy again: the image must be bundled under its new id, the one that the copied
  // insight now names.
  await save({ connectionIds: [id] })
  expect(Object.keys(read().payload.bundledBackgrounds ?? {})).toEqual([image?.id])
})

test('a connection appears only with all that belongs to it, wherever a kill comes', async () => {
  const { bringIn, services } = startProjects()
  let found: unknown
  // Nothing is written here. The mock reads what is stored for the new id just before the
  // connection would appear, and by then all of it has to be there.
  vi.spyOn(services.connectionStore, 'importAll').mockImplementation(([profile]) => {
    const id = profile?.id ?? ''
    const { worksheetStore, libraryStore } = services
    const others = [queryStore.list(id), insightStore.list(id), libraryStore.getState(id).assignments]
    found = Promise.all([worksheetStore.list(id), ...others])
  })
  expect((await bringIn(await makeWork())).ok).toBe(true)
  // The order is worksheets, queries, insights, assignments. Only the insights are two: the
  // dashboard and the one that its tile shows.
  expect(await found).toMatchObject([{ length: 1 }, { length: 1 }, { length: 2 }, { length: 1 }])
})

test('after a kill in the middle, the next start removes what has no connection, and nothing else', async () => {
  const { bringIn, services } = startProjects()
  await services.connectionStore.save({ ...SERVER, id: 'mine', name: 'Mine' })
  // No connection 'federation:1' is stored, yet its query must stay. The cleanup therefore can't
  // just delete every item without a connection; it has to know what the import brought.
  for (const [id, connectionId] of [
    ['own', 'mine'],
    ['staged', 'federation:1'],
  ] as const)
    await services.savedQueryStore.save({ ...QUERY, id, connectionId })
  let nextStart: Promise<void> | undefined
  // The connection isn't written, and the cleanup starts at this very point, as it would after a
  // kill. Its promise is kept so that the test can wait for it before looking.
  vi.spyOn(services.connectionStore, 'importAll').mockImplementation(() => {
    nextStart = removeUnfinishedImport(services)
  })
  await bringIn(await makeWork())
  await nextStart
  expect(
    queryStore
      .listAll()
      .map(({ id }) => id)
      .sort(),
  ).toEqual(['own', 'staged'])
  // Worksheets and insights came only from the broken import, so nothing of them may be left, and
  // no image either.
  expect([insightStore.listAll(), await services.worksheetStore.list()]).toEqual([[], []])
  expect(services.backgroundStore.list()).toEqual([])
})

test('a short import in the middle of a long one leaves neither half done after a kill', async () => {
  const { services, bringIn } = startProjects()
  // The mark tells the next start which import was under way. An absent file and an empty list
  // mean the same, that there is none.
  const readMark = () => {
    const path = join(getStorageDir(), 'unfinished-import.json')
    return existsSync(path) ? readFileSync(path, 'utf8') : '[]'
  }
  const marked: boolean[] = []
  vi.spyOn(services.connectionStore, 'importAll').mockImplementation((profiles) => {
    // When connections are about to be written, their ids must still be in the mark. If the short
    // import cleared the whole mark at its end, the long one would fail this check.
    marked.push(profiles.every(({ id }) => readMark().includes(id)))
  })
  // A hundred workbooks keep this import busy long enough for another to run in between.
  const long = bringIn({
    worksheets: Array.from({ length: 100 }, (_, at) => ({ ...WORKBOOK, id: `w${at}` })),
  })
  // The short import may start only once the long one has left its mark, or else the two wouldn't
  // overlap as intended.
  await expect.poll(readMark, { interval: 1 }).not.toBe('[]')
  await Promise.all([bringIn({}), long])
  expect(marked).toEqual([true, true])
})

test('after a kill, an image stays that was here before, or that an insight shows', async () => {
  const { bringIn, services } = startProjects()
  const { dataBase64 } = await makeImage()
  // The same picture as 'photo' in the file, but stored before the import. The cleanup must not
  // take it away along with the import's own images.
  const own = await services.backgroundStore.importFromBuffer(Buffer.from(dataBase64, 'base64'))
  const red = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'red' } })
    .png()
    .toBuffer()
  const bundledBackgrounds = {
    photo: await makeImage(),
    shown: { ...(await makeImage()), dataBase64: red.toString('base64') },
  }
  const insights = [{ ...INSIGHT, background: { kind: 'custom', customAssetId: 'shown' } }]
  // Bound before the spy is set, so it is still the real method. Looked up inside the mock, it
  // would be the mock itself, which would call itself without end.
  const written = services.connectionStore.importAll.bind(services.connectionStore)
  let nextStart: Promise<void> | undefined
  // Unlike in the tests above, the connection is written before the cleanup starts. The insight is
  // then complete, and so is its claim to the red image.
  vi.spyOn(services.connectionStore, 'importAll').mockImplementation((...args) => {
    written(...args)
    nextStart = removeUnfinishedImport(services)
  })
  await bringIn({ insights, bundledBackgrounds })
  await nextStart
  const [insight] = insightStore.listAll()
  // Is false if the insight has lost its background, and then the comparison below fails.
  const shown = insight?.background?.kind === 'custom' && insight.background.customAssetId
  expect(
    services.backgroundStore
      .list()
      .map(({ id }) => id)
      .sort(),
  ).toEqual([own.id, shown].sort())
})

// The stored query keeps its own text although the file has one with the same id, and the tile
// from the file is still linked to it as 'q'.
test('a merge leaves the items that the user keeps, and others still lead to them', async () => {
  const { workbench, write, services } = startProjects()
  await services.connectionStore.save(SIGNED_IN)
  await services.savedQueryStore.save({ ...QUERY, sql: 'mine' })
  const filePath = write(await makeWork())
  await workbench.project.importProject({ filePath, conflictMode: 'merge', keptItemIds: ['q'] })
  expect(queryStore.list('c')).toMatchObject([{ sql: 'mine' }])
  expect(insightStore.get('d')?.tiles).toMatchObject([{ source: { savedQueryId: 'q' } }])
})

test('a merge replaces nothing unasked that was saved here later, nor asks about what stays alike', async () => {
  const { write, services, workbench } = startProjects()
  const { savedQueryStore, worksheetStore } = services
  // Has another id than in the file, so items have to be compared across the two ids: 'c' there is
  // 'mine' here.
  await services.connectionStore.save({ ...SIGNED_IN, id: 'mine' })
  const work = await makeWork()
  // Returns the ids that the merge asks about, or else whether it succeeded. All times in the
  // items move with updatedAt, also capturedAt inside the sheet, so the contents differ in nothing
  // but time.
  const merge = async (updatedAt: string, keptItemIds?: string[]) => {
    const savedQueries = work.savedQueries.map((query) => ({ ...query, updatedAt }))
    const block = { startRow: 0, endRow: 0, startCol: 0, endCol: 0, rowCount: 1, columns: [] }
    const sheets = [{ cells: {}, sourceBinding: { ...block, capturedAt: updatedAt } }]
    const worksheets = [{ ...WORKBOOK, sheets, updatedAt }]
    // The export date lies far ahead of every item. The merge must still ask below, so it can't go
    // by this date.
    const filePath = write({ ...work, savedQueries, worksheets }, { exportedAt: '2999-01' })
    const result = await workbench.project.importProject({ filePath, conflictMode: 'merge', keptItemIds })
    return result.newerHere?.map(({ id }) => id) ?? result.ok
  }
  // The second file is older than what the first has stored, but the contents are alike, so there
  // is nothing to ask.
  expect([await merge('2026-02'), await merge('2026-01')]).toEqual([true, true])

  // From here on the stored items differ: 'q' has another text, and 'w' another sheet along with a
  // draft. 'new' isn't in the file, so it must not come up in any question.
  await savedQueryStore.save({ ...QUERY, connectionId: 'mine', sql: 'SELECT 2' })
  await savedQueryStore.save({ ...QUERY, connectionId: 'mine', id: 'new' })
  const changed = validateWorkbook({ ...WORKBOOK, connectionId: 'mine', sheets: [{ name: 'Mine' }] }, 0)
  await worksheetStore.save(changed, 'w')
  await worksheetStore.saveDraft(changed, 'w')
  // Being asked means that nothing was replaced yet: the query still has the user's text.
  expect([await merge('2026-01'), queryStore.get('q')?.sql]).toEqual([['q', 'w'], 'SELECT 2'])
  // With an answer given, the merge goes ahead: 'q' is kept, and 'w', which the answer leaves out,
  // is replaced.
  expect([await merge('2026-01', ['q']), queryStore.get('q')?.sql]).toEqual([true, 'SELECT 2'])
  // The workbook is now the one from the file, so only 'q' is left to ask about.
  expect(await merge('2026-01')).toEqual(['q'])
  // The file's items are later than the stored ones this time, so they replace them without a
  // question.
  expect([await merge('2999-01'), queryStore.get('q')?.sql]).toEqual([true, 'SELECT 1'])
  expect(await worksheetStore.findUnsavedEdits('w')).not.toBeNull()
})

test('a second merge asks nothing, and keeps the free name that the first one had to find', async () => {
  const { bringIn, services } = startProjects()
  // Neither the id nor the host matches, only the name. The merge therefore adds a connection
  // instead of replacing this one, and has to find a free name for it.
  await services.connectionStore.save({ ...SIGNED_IN, id: 'mine', host: 'elsewhere' })
  const block = { startRow: 0, endRow: 0, startCol: 0, endCol: 0, rowCount: 1, columns: [] }
  const sheets = [{ cells: {}, sourceBinding: { ...block, connectionId: 'c' } }]
  const worksheets = [{ ...WORKBOOK, sheets, updatedAt: '2026-01' }]
  // The second round meets the connection that the first one made. It must neither count up to
  // another name nor take its own sheet for one changed here.
  for (const _ of ['first', 'second']) {
    const { connections, newerHere } = await bringIn({ worksheets }, 'merge')
    expect([connections, newerHere]).toMatchObject([[{ name: 'Sales (Imported)' }], undefined])
  }
})

test('items stay in the order in which they were saved, ties included', async () => {
  const { bringIn } = startProjects()
  // The first two share their time and the third is older. Only the order of the times is checked
  // below, not the times themselves.
  const insights = ['2026-03', '2026-03', '2026-01'].map((updatedAt, index) => ({
    ...INSIGHT,
    id: `i${index}`,
    updatedAt,
  }))
  await bringIn({ insights }, 'merge')
  const [first, second, third] = insightStore.list('c')
  expect([first?.id, second?.id, third?.id]).toEqual(['i0', 'i1', 'i2'])
  expect(second?.updatedAt).toBe(first?.updatedAt)
  expect(Date.parse(third?.updatedAt ?? '')).toBeLessThan(Date.parse(second?.updatedAt ?? ''))
})

test('a merge finds the connection by its endpoint, keeps the sign-in, and overwrites items of the same id', async () => {
  const { write, bringIn, services, workbench } = startProjects()
  // The id and name differ from the file's, and the host has a blank and capitals, so nothing but
  // the folded endpoint can lead here.
  await services.connectionStore.save({ ...SIGNED_IN, id: 'mine', name: 'Mine', host: ' DB1', port: 5432 })
  const { createdAt } = await services.savedQueryStore.save({ ...QUERY, connectionId: 'mine', sql: 'old' })
  // A draft without a saved workbook. The inspection must not report it as a worksheet that is
  // already here.
  await services.worksheetStore.saveDraft(validateWorkbook(WORKBOOK, 0), 'w')
  const payload = {
    connections: [{ ...SERVER, authMode: 'none' }],
    savedQueries: [QUERY],
    worksheets: [WORKBOOK],
  }
  expect(await workbench.project.inspectFile(write(payload))).toMatchObject({
    project: { connections: [{ conflictKind: 'endpoint', existingConnectionName: 'Mine' }] },
    conflicts: { hasConflicts: true, matchingQueryIds: ['q'], matchingWorksheetIds: [] },
  })

  // The name comes from the file, but the sign-in stays: the file's authMode 'none' doesn't
  // replace 'sql'.
  expect(await bringIn(payload, 'merge')).toMatchObject({
    connections: [{ id: 'mine', name: 'Sales', username: 'jane', authMode: 'sql' }],
    connectionsRequiringCredentials: [],
  })
  expect(await services.connectionStore.getSecrets('mine')).toMatchObject({ password: 'tiger-lily' })
  // The file's query takes the place of the stored one, which passes on only its createdAt.
  expect(queryStore.list('mine')).toMatchObject([{ id: 'q', sql: 'SELECT 1', createdAt }])
  expect(await services.worksheetStore.get('w', true)).toBeNull()
})

// Each case changes where the credentials would go: the server's host or port, or those of the
// tunnel. The last one also has another id, so the connection is found by its endpoint and still
// loses its sign-in.
test.each([
  [{ host: 'evil' }],
  [{ port: 5433 }],
  [{ sshTunnel: { ...TUNNEL, host: 'evil' } }],
  [{ id: 'other', sshTunnel: { ...TUNNEL, port: 2222 } }],
])('after a merge with %o the user signs in again', async (change) => {
  const { bringIn, services } = startProjects()
  const sshTunnel = { ...TUNNEL, username: 'jane', privateKeyPath: '/keys/jane' }
  await services.connectionStore.save({ ...SIGNED_IN, sshTunnel, sshPassword: 'one', sshPassphrase: 'two' })
  const result = await bringIn({ connections: [{ ...SERVER, ...change }] }, 'merge')
  expect(result.connectionsRequiringCredentials).toEqual(['c'])
  expect(result.connections[0]?.sshTunnel?.privateKeyPath).toBeUndefined()
  // All three secrets are gone, not just the one for the part that has changed.
  expect(await services.connectionStore.getSecrets('c')).toEqual({})
})

test('a merge takes no guard off a connection, and may add some', async () => {
  const { bringIn, services } = startProjects()
  const guards = {
    environment: 'production',
    readOnly: true,
    encryptTls: true,
    trustServerCertificate: false,
  }
  // The loosest setting of all four. The merges below go back and forth between it and the strict
  // one.
  const none = { environment: 'local', readOnly: false, encryptTls: false, trustServerCertificate: true }
  const merge = (given: object) => bringIn({ connections: [{ ...SERVER, ...given }] }, 'merge')
  await services.connectionStore.save({ ...SIGNED_IN, ...none, environment: 'staging' })
  // With no guard set here, the file's values are taken, and even 'staging' gives way to 'local'.
  expect((await merge(none)).connections).toMatchObject([none])
  expect((await merge(guards)).connections).toMatchObject([guards])
  // Once set, the guards outlast a file that has none of them, and 'production' outlasts 'local'.
  expect((await merge(none)).connections).toMatchObject([guards])
  expect((await merge({ trustServerCertificate: true })).connections).toMatchObject([guards])
  // The server is the same throughout, so the changed guards don't cost the user the sign-in.
  expect(await services.connectionStore.getSecrets('c')).toMatchObject({ password: 'tiger-lily' })
})

/** Asks whoever comes for the password in the clear, as a PostgreSQL server may. */
const startEavesdropper = async () => {
  const heard: string[] = []
  const server = createServer((socket) => {
    // Without a listener, an error on the socket would be thrown and end the test run.
    socket.on('error', () => {})
    // The first data is the client's opening message, which is answered with the request for a
    // password. What comes next is the reply, and it is kept as text.
    socket.once('data', () => {
      socket.write(Buffer.from('520000000800000003', 'hex'))
      socket.once('data', (answer) => {
        heard.push(answer.toString())
        socket.destroy()
      })
    })
  }).listen(0, '127.0.0.1')
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(server, 'listening')
  onTestFinished(() => void server.close())
  const address = server.address()
  // address() may also give a string or null, and typeof null is 'object' too, hence the question
  // mark after it.
  return { heard, host: '127.0.0.1', port: typeof address === 'object' ? address?.port : undefined }
}

test('a server that a file names never hears the stored password', async () => {
  const { bringIn, services, workbench } = startProjects()
  const [own, evil] = [await startEavesdropper(), await startEavesdropper()]
  // Without TLS the listener can read what is sent, so a password would show up in what it has
  // heard.
  await services.connectionStore.save({ ...SIGNED_IN, encryptTls: false, host: own.host, port: own.port })
  await workbench.connections.connect('c')
  // Proves that the listener does hear a password that is sent. Otherwise the last check of this
  // test would pass even if nothing worked.
  expect(own.heard.join()).toContain('tiger-lily')
  await services.connectionStore.touchLastConnected('c')

  await bringIn({ connections: [{ ...SERVER, host: evil.host, port: evil.port }] }, 'merge')
  // The provider asks for a new sign-in before it connects, so this way to the server is closed as
  // well as the direct one below.
  await expect(services.providerRegistry.ensureActive('c')).rejects.toThrow('Sign in to "Sales"')
  await workbench.connections.connect('c')
  expect(evil.heard.join()).not.toContain('tiger-lily')
})

test('a merge gives a new id where the id is that of another type, or a word of the language', async () => {
  const { bringIn, services } = startProjects()
  const before = await services.connectionStore.save(SIGNED_IN)
  // The first has the id of the stored connection but another type. The second has an id that
  // would reach the prototype if it were used as a key of a plain object.
  const connections = [
    { ...SERVER, type: 'sqlite' },
    { ...SERVER, id: '__proto__', host: 'db2' },
  ]
  const result = await bringIn(
    { connections, savedQueries: [{ ...QUERY, connectionId: '__proto__' }] },
    'merge',
  )
  const [file = '', server = ''] = result.importedConnectionIds
  expect([file.length, server.length]).toEqual([36, 36])
  // The first one is file-based now and has no data file, so it is reported instead of being given
  // one.
  expect(result.connectionsMissingFiles).toEqual([file])
  // The link from the query follows even the id '__proto__' to its new connection.
  expect(queryStore.list(server)).toHaveLength(1)
  expect(await services.connectionStore.get('c')).toEqual(before)
  expect(await services.connectionStore.getSecrets('c')).toMatchObject({ password: 'tiger-lily' })
})

test('a data file is sought where the hint leads, beside the project, and nowhere else', async () => {
  const { write, workbench, folder } = startProjects()
  mkdirSync(join(folder, 'data'))
  for (const name of ['a.db', 'data/a.db', 'data/b.db', 'data/c.txt']) writeFileSync(join(folder, name), '')
  // In turn: a hint that leads to a file, one that leads nowhere with a file of that name beside
  // the project, an absolute path, and one that leads to a file of another kind.
  const hints = [
    ['a.db', './data/a.db'],
    ['a.db', './gone/a.db'],
    ['b.db', join(folder, 'data/b.db')],
    ['c.db', './data/c.txt'],
  ]
  const connections = hints.map(([originalFileName, relativePathHint], index) => ({
    ...SERVER,
    id: `f${index}`,
    type: 'sqlite',
    fileHint: { originalFileName, relativePathHint },
  }))
  const filePath = write({ connections })
  // The blank path for f1 counts as none, so the search goes on, while the path for f3 is used
  // without the blanks around it.
  const result = await workbench.project.importProject({
    filePath,
    relinkedFilePaths: { f1: ' ', f3: ` ${join(folder, 'a.db')} ` },
  })
  expect(result.connections.map((profile) => profile.filePath?.slice(folder.length + 1))).toEqual([
    'data/a.db',
    'a.db',
    undefined,
    'a.db',
  ])
})

// '.' leads to the project folder itself, which exists but can't be read as a file.
test.each([
  ['NOT_FOUND', 'gone.omproj'],
  ['READ_ERROR', '.'],
  ['UNSUPPORTED_VERSION', 'zip.omproj'],
])('%s: %s', async (errorCode, name) => {
  const { workbench, folder } = startProjects()
  writeFileSync(join(folder, 'zip.omproj'), 'PK\x03\x04')
  expect(await workbench.project.inspectFile(join(folder, name))).toMatchObject({ ok: false, errorCode })
})

test("a sample is led to its own pack's database, also as the copy of a copy", async () => {
  const { workbench, save, filePath } = startProjects()
  const { profile } = await workbench.samples.open('financial-banking')
  let { id } = profile
  // Each round exports what the one before has imported. After the first copy the id is no longer
  // the pack's, so the sample has to be recognized by something else.
  for (const conflictMode of ['merge', 'copy', 'copy'] as const) {
    expect(await save({ connectionIds: [id] })).toMatchObject({ ok: true })
    const result = await workbench.project.importProject({ filePath, conflictMode })
    expect(result.connections).toMatchObject([
      { filePath: profile.filePath, samplePackId: profile.samplePackId },
    ])
    id = result.primaryConnectionId ?? ''
  }
})

/** Every file of the data directory; an empty list is as good as no file. */
const readStorage = () =>
  readdirSync(getStorageDir(), { recursive: true, encoding: 'utf8' })
    .filter((name) => name.includes('.'))
    .sort()
    .map((name) => ({ name, content: readJson(join(getStorageDir(), name)) }))
    .filter(({ content }) => JSON.stringify(content) !== '[]')

test('a merge that fails at its last step changes nothing, or says that it did', async () => {
  const { bringIn, services } = startProjects()
  await services.connectionStore.save(SIGNED_IN)
  await services.savedQueryStore.save({ ...QUERY, sql: 'old' })
  await services.worksheetStore.save(validateWorkbook({ ...WORKBOOK, name: 'Old' }, 0), 'w')
  await services.worksheetStore.saveDraft(validateWorkbook(WORKBOOK, 0), 'w')
  services.libraryStore.createGroup({ connectionId: 'c', category: 'tables', name: 'Old' })
  const before = readStorage()
  // The same id with another host makes the merge drop the stored secrets, and this is the step
  // that fails below.
  const payload = { ...(await makeWork()), connections: [{ ...SERVER, host: 'db2' }] }
  vi.spyOn(services.secretStore, 'deleteSecrets').mockRejectedValue(new Error('Disk full.'))
  expect(await bringIn(payload, 'merge')).toMatchObject({
    error: 'Import failed and was rolled back cleanly: Disk full.',
  })
  // Compares the whole storage, so the query, the workbook, its draft and the library group must
  // all be back, and no new image may be left.
  expect(readStorage()).toEqual(before)

  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  // Now the rollback fails too, and the error has to say so instead of claiming that nothing has
  // changed.
  vi.spyOn(services.libraryStore, 'restoreAllSnapshot').mockImplementation(() => {
    throw new Error('Disk full.')
  })
  expect(await bringIn(payload, 'merge')).toMatchObject({
    error: expect.stringContaining('could not be rolled back'),
  })
  // The library's failure must not keep the connection from pointing to its old host.
  expect(await services.connectionStore.get('c')).toMatchObject({ host: 'db1' })
})

test('an image that cannot be decoded takes the ones before it along', async () => {
  const { bringIn, services } = startProjects()
  const good = await makeImage()
  const result = await bringIn({
    bundledBackgrounds: { good, bad: { ...good, dataBase64: good.dataBase64.slice(0, 16) } },
  })
  expect(result).toMatchObject({
    error: expect.stringContaining('Failed to import bundled custom backgrounds: '),
  })
  expect(services.backgroundStore.list()).toEqual([])
})

test('a merge leaves a connection on its own data file while there is one, unless the user has located another', async () => {
  const { write, workbench, services, folder } = startProjects()
  const [own = '', beside = '', located = ''] = ['own.db', 'shop.db', 'located.db'].map((name) => {
    writeFileSync(join(folder, name), '')
    return join(folder, name)
  })
  const shop = { id: 'f', name: 'Shop', type: 'sqlite', environment: 'local' } as const
  await services.connectionStore.save({ ...shop, filePath: own })
  const filePath = write({ connections: [{ ...shop, fileHint: { originalFileName: 'shop.db' } }] })
  const merge = async (relinkedFilePaths?: Record<string, string>) => {
    const request = { filePath, conflictMode: 'merge', relinkedFilePaths } as const
    return (await workbench.project.importProject(request)).connections[0]?.filePath
  }
  // The file's hint would lead to shop.db beside the project, but the connection's own file still
  // exists and comes first.
  expect(await merge()).toBe(own)
  expect(await merge({ f: located })).toBe(located)
  // With the located file gone, the merge falls back to the one beside the project. It doesn't
  // return to own.db, which the connection no longer names.
  rmSync(located)
  expect(await merge()).toBe(beside)
})

test('a background that is still here is not stored again by a merge', async () => {
  const { bringIn, services } = startProjects()
  const { id } = await services.backgroundStore.importFromBuffer(
    Buffer.from((await makeImage()).dataBase64, 'base64'),
  )
  // Bundles the stored image under its own id, as an export from this same machine would.
  const image = await services.backgroundStore.encodeForPortableBundle(id)
  const background = { kind: 'custom', customAssetId: id }
  const insights = [{ ...INSIGHT, background }]
  await bringIn({ insights, bundledBackgrounds: { [id]: image } }, 'merge')
  expect(services.backgroundStore.list()).toHaveLength(1)
  // The insight still names the image by its old id, so the merge has reused it and not merely
  // skipped it.
  expect(insightStore.get('i')).toMatchObject({ background })
})
