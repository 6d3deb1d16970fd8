/*
 * Runs the migration on real files in a temporary folder, where sibling folders stand for the
 * products. `keep` writes files that contain their product's name, so that reading one back tells
 * where it came from. `migrate` returns the list of copied files, and a second call in a test
 * plays the next start of the program.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { migrateLegacyUserDataFromPaths } from './migrateLegacyUserData'

let root: string

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'tessarel-migration-'))
})

afterEach(() => rmSync(root, { recursive: true }))

/** Files by their path inside the folder of one product. Each holds the name of its product. */
const keep = (product: string, ...names: string[]) => {
  for (const name of names) {
    // The inner folder has to match the storage namespace, because `migrate` leaves that argument
    // at its default.
    const path = join(root, product, 'vorlund', name)
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, product)
  }
}
const migrate = (product = 'Tessarel') => migrateLegacyUserDataFromPaths(root, join(root, product))
const readKept = (name: string) => readFileSync(join(root, 'Tessarel/vorlund', name), 'utf8')

test('what is missing is copied once, and nothing is replaced', () => {
  keep('Tessarel', 'connections.json', 'worksheets/saved/a.json')
  keep('Ombrith', 'connections.json', 'secrets.json', 'other.json')
  keep('Ombrith', 'worksheets/saved/a.json', 'worksheets/drafts/b.json')
  // Two files are there already and `other.json` is not on the list of files to bring along.
  // Single files come before the worksheets, which fixes the order here.
  expect(migrate()).toEqual(['secrets.json', 'worksheets/drafts/b.json'])
  expect(readKept('connections.json')).toBe('Tessarel')
  expect(readKept('worksheets/saved/a.json')).toBe('Tessarel')
  expect(migrate()).toEqual([])
})

test('a worksheet that the user has deleted does not come back at the next start', () => {
  const worksheets = ['worksheets/saved/a.json', 'worksheets/saved/own.json']
  keep('Tessarel', 'worksheets/saved/own.json')
  keep('Ombrith', ...worksheets)
  migrate()
  // Deletes both from the program's own folder while the earlier product still has them. `a.json`
  // was copied and `own.json` was there before, yet both were noted as known in the first run.
  for (const name of worksheets) rmSync(join(root, 'Tessarel/vorlund', name))
  keep('Ombrith', 'worksheets/saved/new.json')
  // The new file is in no list of known ones, which shows that files are remembered one by one and
  // not by folder.
  expect(migrate()).toEqual(['worksheets/saved/new.json'])
})

test('of several earlier products the first in order is taken', () => {
  // Written in the opposite order to the list of products, so that the order of creation can't
  // explain the result.
  keep('brackwell', 'saved-queries.json', 'ai-config.json')
  keep('Kelmora', 'saved-queries.json')
  expect(migrate()).toEqual(['saved-queries.json', 'ai-config.json'])
  expect(readKept('saved-queries.json')).toBe('Kelmora')
})

test('a folder where a file should be is skipped', () => {
  keep('Fenwyx', 'connections.json/inside', 'saved-insights.json')
  // Copying a folder as a file throws, which counts as not copied, and the loop goes on to the
  // next name.
  expect(migrate()).toEqual(['saved-insights.json'])
  expect(existsSync(join(root, 'Tessarel/vorlund/connections.json'))).toBe(false)
})

test('with nothing to copy no folder is made', () => {
  // The earlier folder exists but holds no file. Target folders are made just before a copy, and
  // the list of known files is written only when it has grown, so neither step creates anything.
  mkdirSync(join(root, 'Vorlund/vorlund/worksheets/saved'), { recursive: true })
  expect(migrate()).toEqual([])
  expect(existsSync(join(root, 'Tessarel'))).toBe(false)
})

test("the program's own folder is no earlier product's", () => {
  keep('Vorlund', 'connections.json')
  // Source and target are the same path here, and such a source is skipped.
  expect(migrate('Vorlund')).toEqual([])
})
