/*
 * Runs the folder and place functions against a real temporary directory, and the two text parsers
 * against fixed strings. One root is made before the first test and removed after the last. The
 * tests that touch the disk share it, so they work under different names in it. The places test
 * also replaces environment variables for the length of one call.
 */
import { mkdirSync, mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { createFolder, listFolder, resolvePath } from './folders'
import { listPlaces, parseMounts, parseUserFolders } from './places'

let root = ''
beforeAll(() => {
  root = realpathSync(mkdtempSync(join(tmpdir(), 'tessarel-folders-')))
})
afterAll(() => rmSync(root, { recursive: true }))

test('a listing tells folders from files and follows links', async () => {
  const folder = join(root, 'listing')
  mkdirSync(join(folder, 'zoo'), { recursive: true })
  for (const name of ['file 10.csv', 'File 9.csv', 'file 1.csv', '.hidden']) {
    writeFileSync(join(folder, name), 'abc')
  }
  // A link's target is read from the folder that holds the link: `zoo` is the folder made above,
  // while `gone` leads nowhere.
  symlinkSync('zoo', join(folder, 'Link'))
  symlinkSync('gone', join(folder, 'broken'))

  const { path, entries } = await listFolder(folder)
  expect(path).toBe(folder)
  // The listing promises no order, so the rows are sorted as text, which puts capitals before
  // small letters. `broken` is absent because its target can't be looked at.
  expect(entries.map(({ name, kind, size, hidden }) => [name, kind, size, hidden]).sort()).toEqual([
    ['.hidden', 'file', 3, true],
    ['File 9.csv', 'file', 3, false],
    ['Link', 'folder', 0, false],
    ['file 1.csv', 'file', 3, false],
    ['file 10.csv', 'file', 3, false],
    ['zoo', 'folder', 0, false],
  ])
  // A link keeps its own path in the listing, though its kind is that of its target.
  expect(entries.find(({ name }) => name === 'Link')?.path).toBe(join(folder, 'Link'))
})

test('a new folder appears, and a failure says what is wrong', async () => {
  const folder = join(root, 'new')
  const gone = join(root, 'gone')
  const file = join(root, 'file')
  writeFileSync(file, '')
  await createFolder(folder)
  expect((await listFolder(folder)).entries).toEqual([])
  await expect(createFolder(folder)).rejects.toThrow(`"${folder}" exists already.`)
  // The message names the parent, since that is the folder that is missing.
  await expect(createFolder(join(gone, 'a'))).rejects.toThrow(`The folder "${gone}" doesn't exist.`)
  await expect(listFolder(gone)).rejects.toThrow(`The folder "${gone}" doesn't exist.`)
  await expect(listFolder(file)).rejects.toThrow(`"${file}" is no folder.`)
})

test('a typed path says what it leads to, and whether a file could be written there', async () => {
  writeFileSync(join(root, 'a.csv'), '')
  expect(await resolvePath('a.csv', root)).toEqual({
    path: join(root, 'a.csv'),
    kind: 'file',
    parentExists: true,
  })
  expect(await resolvePath('.', root)).toMatchObject({ kind: 'folder' })
  expect(await resolvePath('b.csv', root)).toMatchObject({ kind: 'missing', parentExists: true })
  expect(await resolvePath('no/b.csv', root)).toMatchObject({ kind: 'missing', parentExists: false })
})

test.runIf(process.platform === 'linux')(
  "places are the user's own folders as far as they exist",
  async () => {
    const home = join(root, 'home')
    mkdirSync(join(home, 'Schreibtisch'), { recursive: true })
    // This folder exists, so only its setting, `$HOME/`, can keep it out of the result: that
    // stands for the home folder itself.
    mkdirSync(join(home, 'Downloads'))
    writeFileSync(
      join(home, 'user-dirs.dirs'),
      'XDG_DESKTOP_DIR="$HOME/Schreibtisch"\nXDG_DOWNLOAD_DIR="$HOME/"\n',
    )
    vi.stubEnv('HOME', home)
    // Makes `user-dirs.dirs` be read from `home` rather than from `.config` in it.
    vi.stubEnv('XDG_CONFIG_HOME', home)
    const places = await listPlaces()
    vi.unstubAllEnvs()
    // Drives differ from machine to machine, so they are left out of the exact comparison.
    expect(places.filter((place) => place.kind !== 'drive')).toEqual([
      { name: 'Home', path: home, kind: 'home' },
      { name: 'Desktop', path: join(home, 'Schreibtisch'), kind: 'desktop' },
    ])
    expect(places).toContainEqual({ name: 'File system', path: '/', kind: 'drive' })
  },
)

test('user folders are read as the desktop writes them', () => {
  const text =
    '# XDG_A_DIR="/a"\nXDG_B_DIR="$HOME/b \\"c\\""\nXDG_C_DIR="/c/"\nXDG_D_DIR="d"\nXDG_E_DIR="$HOMER"'
  // A is a comment, D is relative, and in E `$HOME` is only the start of a longer name, so that
  // path stays relative too. C loses its closing slash.
  expect(Object.fromEntries(parseUserFolders(text, '/home/ada'))).toEqual({
    XDG_B_DIR: '/home/ada/b "c"',
    XDG_C_DIR: '/c',
  })
})

test('volumes are those that somebody has attached', () => {
  const text = [
    'proc /proc proc rw 0 0',
    '/dev/sda1 / ext4 rw 0 0',
    '/dev/sdb1 /media/ada/My\\040Disk vfat rw 0 0',
    '/dev/sdb1 /media/ada/My\\040Disk vfat rw 0 0',
    'server:/x /mnt/x nfs rw 0 0',
  ].join('\n')
  // `\040` is octal for 32, a space. The repeated mount counts once, and `/` and `/proc` lie
  // outside the places where volumes are attached.
  expect(parseMounts(text)).toEqual(['/media/ada/My Disk', '/mnt/x'])
})
