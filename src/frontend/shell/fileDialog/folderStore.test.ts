/*
 * Drives the folder store against a made-up file system and looks at the path, rows, selection and
 * status it ends with. Some tests wait for each step; the later ones start a trip and act before
 * it has ended, to check which folder and which query win.
 */
import { expect, test } from 'vitest'
import { createMadeUpFiles, file } from '@/frontend/shell/testing/madeUpFiles'
import { createFolderStore } from './folderStore'

const home = '/home/ada'
const data = `${home}/Documents`

/**
 * Each key is a folder, and its list holds just the files: subfolders follow from the other keys.
 * A text in place of the list is the message with which that folder refuses to be read.
 */
const tree = {
  '/': [],
  '/home': [],
  [home]: [file(home, '.profile')],
  [data]: [
    file(data, 'b10.csv', 10, '2026-01-01T00:00:00Z'),
    file(data, 'b9.csv', 30, '2026-03-01T00:00:00Z'),
    file(data, 'notes.TXT', 20, '2026-02-01T00:00:00Z'),
    file(data, '.lock', 0),
  ],
  [`${data}/Archive`]: [],
  '/locked': 'You have no permission for "/locked".',
}

const csv = { name: 'CSV', extensions: ['csv'] }

/**
 * Makes fresh files and a fresh store for each call, and returns once the first folder has been
 * read or has failed.
 */
const openFolder = async (path: string | null, filter?: typeof csv) => {
  const files = createMadeUpFiles(tree, home)
  const store = createFolderStore(files, filter)
  await store.getState().begin(path)
  return { files, store }
}

type Opened = Awaited<ReturnType<typeof openFolder>>
const shown = ({ store }: Opened) => store.getState().rows.map(({ name }) => name)
const selected = ({ store }: Opened) => store.getState().selected

test('folders come first in every order, numbers count as numbers', async () => {
  // With null the store picks the usual folder, which is `Documents` in this tree.
  const opened = await openFolder(null)
  const { sortBy } = opened.store.getState()
  expect(shown(opened)).toEqual(['Archive', 'b9.csv', 'b10.csv', 'notes.TXT'])
  sortBy('name')
  expect(shown(opened)).toEqual(['Archive', 'notes.TXT', 'b10.csv', 'b9.csv'])
  sortBy('size')
  expect(shown(opened)).toEqual(['Archive', 'b9.csv', 'notes.TXT', 'b10.csv'])
  // The first call puts the latest on top, the second turns that round: January, February, March.
  sortBy('changed')
  sortBy('changed')
  expect(shown(opened)).toEqual(['Archive', 'b10.csv', 'notes.TXT', 'b9.csv'])
})

test('only files of the type are listed; what is typed leads to the first match', async () => {
  const opened = await openFolder(data, csv)
  const { narrow } = opened.store.getState()
  expect(shown(opened)).toEqual(['Archive', 'b9.csv', 'b10.csv'])
  // Capitals don't matter, and the first match is selected without a click.
  narrow({ query: 'B1' })
  expect(shown(opened)).toEqual(['b10.csv'])
  expect(selected(opened)).toBe(`${data}/b10.csv`)
  // `.lock` stays out although hidden files are shown, because it doesn't fit the type.
  narrow({ query: '', filter: { name: 'Text', extensions: ['txt'] }, showHidden: true })
  expect(shown(opened)).toEqual(['Archive', 'notes.TXT'])
})

// The last column tells whether a notice has to explain that another folder is shown than was
// asked for.
test.each([
  ['a file: its folder, with the file selected', `${data}/b9.csv`, data, `${data}/b9.csv`, false],
  ['a folder that is gone: the nearest one', `${data}/2024/Q3`, data, null, true],
  ['a drive that is gone: the documents', 'E:\\data', data, null, true],
])('asked for %s', async (_, asked, path, selection, isDetour) => {
  const opened = await openFolder(asked)
  expect(opened.store.getState()).toMatchObject({ path, status: { kind: 'listed' } })
  expect(selected(opened)).toBe(selection)
  expect(opened.store.getState().notice !== null).toBe(isDetour)
})

test('a folder that refuses stays in the path, with its reason, and can be left', async () => {
  const opened = await openFolder('/locked')
  const { store } = opened
  expect(store.getState()).toMatchObject({
    path: '/locked',
    status: { kind: 'failed', message: 'You have no permission for "/locked".' },
    rows: [],
  })
  // Coming from `/locked`, its row is selected in the parent, as it lies on the way back.
  await store.getState().goTo('/', '/locked')
  expect(selected(opened)).toBe('/locked')
})

test('an answer for a folder that has been left is dropped', async () => {
  const { files, store } = await openFolder(data)
  const list = files.listFolder
  // The root answers 20 ms late, after the trip to `home` has ended.
  files.listFolder = async (path) => {
    if (path === '/') await new Promise((resolve) => setTimeout(resolve, 20))
    return list(path)
  }
  const first = store.getState().goTo('/')
  await store.getState().goTo(home)
  // Without this wait the check would run before the late answer could do any harm.
  await first
  expect(store.getState()).toMatchObject({ path: home, status: { kind: 'listed' } })
  expect(store.getState().rows.map(({ name }) => name)).toEqual(['Documents'])
})

test('what is typed while a folder is being read narrows that folder', async () => {
  const opened = await openFolder(home)
  // `goTo` clears the old query before it first waits, so what is typed after this call is kept
  // for the new folder.
  const arrival = opened.store.getState().goTo(data)
  opened.store.getState().narrow({ query: 'b9' })
  await arrival
  expect(shown(opened)).toEqual(['b9.csv'])
  expect(selected(opened)).toBe(`${data}/b9.csv`)
})

test('so does what is typed before the first folder is known', async () => {
  const { getState } = createFolderStore(createMadeUpFiles(tree, home), undefined)
  const arrival = getState().begin(null)
  // The path is still empty at this point, which is why `goTo` keeps the query instead of clearing
  // it.
  getState().narrow({ query: 'b9' })
  await arrival
  expect(getState().rows.map(({ name }) => name)).toEqual(['b9.csv'])
})
