/*
 * Runs seedSampleWorkspace against isolated storage and then reads the resulting files back with
 * independent libraries. The tests check that database, workbook and text file agree with each
 * other, and that a second run replaces only what it should. Most of them seed once, spoil a file,
 * seed again and compare.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import Database from 'better-sqlite3'
import ExcelJS from 'exceljs'
import { expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { seedSampleWorkspace } from './seedSampleWorkspace'

// The wrapper still writes to the disk by default. It exists so that a single test can make one
// write fail.
vi.mock(import('node:fs'), async (load) => {
  const actual = await load()
  return { ...actual, writeFileSync: vi.fn(actual.writeFileSync) }
})

isolateStorage()

/**
 * Returns the first column of each row as a flat list. It closes the database even after an error,
 * so no handle stays open while a test replaces the file. A DELETE needs RETURNING here, because
 * all() accepts only statements that return rows.
 */
const query = (path: string, sql: string) => {
  const database = new Database(path)
  try {
    return database.prepare(sql).pluck().all()
  } finally {
    database.close()
  }
}

test('the workbook and the text file name every region as the orders do', async () => {
  const { sqlitePath, excelPath, csvPath } = seedSampleWorkspace()
  const regions = query(sqlitePath, 'SELECT DISTINCT Region FROM Orders ORDER BY 1')
  const categories = query(sqlitePath, 'SELECT DISTINCT Category FROM Products ORDER BY 1')

  const workbook = await new ExcelJS.Workbook().xlsx.readFile(excelPath)
  // ExcelJS counts cells from 1, so index 0 is empty and index 1 holds the header; slice(2) leaves
  // the data.
  const readColumn = (sheet: string, column: number) =>
    workbook.getWorksheet(sheet)?.getColumn(column).values.slice(2).toSorted()
  expect(workbook).toMatchObject({
    creator: 'Tessarel Sample Seeder',
    created: new Date('2025-10-01T00:00:00Z'),
  })
  expect(readColumn('RegionalTargets', 1)).toEqual(regions)
  // toSorted without a comparator sorts as text, which puts 345000 before 4000.
  expect(readColumn('RegionalTargets', 3)).toEqual([16500, 25000, 345000, 4000])
  expect(readColumn('ProductTargets', 1)).toEqual(categories)
  expect(workbook.getWorksheet('ExecutiveScorecard')?.getRow(2).values).toEqual([
    undefined,
    'Q4 Booked Revenue',
    'Financial',
    397378,
    390500,
    322913,
    'higher_better',
    '$',
    'Elena Vance',
    'North America & APAC enterprise expansions closed early.',
  ])

  const lines = readFileSync(csvPath, 'utf8').trimEnd().split('\n').slice(1)
  expect(lines.map((line) => line.split(',')[1]?.replaceAll('"', '')).toSorted()).toEqual(regions)
})

test('only what is missing or outdated is written again', () => {
  const { sqlitePath, excelPath, csvPath } = seedSampleWorkspace()
  writeFileSync(excelPath, 'mine')
  rmSync(csvPath)
  // The schema version stays current, so the emptied table must survive the next run.
  query(sqlitePath, 'DELETE FROM OrderItems RETURNING 1')
  seedSampleWorkspace()
  expect(readFileSync(excelPath, 'utf8')).toBe('mine')
  expect(readFileSync(csvPath, 'utf8')).toContain('EU,EMEA,EUR,19.00,"Sofia Lindqvist",true\n')
  expect(query(sqlitePath, 'SELECT COUNT(*) FROM OrderItems')).toEqual([0])

  const database = new Database(sqlitePath)
  // Version 1 is below the current schema version, which makes the next run rebuild the database
  // but leave the workbook alone.
  database.pragma('user_version = 1')
  database.close()
  seedSampleWorkspace()
  expect(query(sqlitePath, 'SELECT COUNT(*) FROM OrderItems')).toEqual([3600])
  expect(readFileSync(excelPath, 'utf8')).toBe('mine')

  seedSampleWorkspace({ force: true })
  // An .xlsx file is a ZIP archive and starts with PK.
  expect(readFileSync(excelPath, 'latin1')).toMatch(/^PK/)
})

test('a workbook that the disk has no room for is written whole the next time', async () => {
  // The replacement is used up once it is called, so the inner call really writes. It leaves a
  // two-byte file behind before the error, as a full disk could.
  vi.mocked(writeFileSync).mockImplementationOnce((path) => {
    writeFileSync(path, 'PK')
    throw new Error('no space left on device')
  })
  expect(() => seedSampleWorkspace()).toThrow('no space left on device')
  const { excelPath } = seedSampleWorkspace()
  expect((await new ExcelJS.Workbook().xlsx.readFile(excelPath)).worksheets).toHaveLength(3)
})

test('an empty database file is filled', () => {
  const { sqlitePath } = seedSampleWorkspace()
  // SQLite reads an empty file as a valid database with user_version 0, so it counts as outdated,
  // not damaged.
  writeFileSync(sqlitePath, '')
  seedSampleWorkspace()
  expect(query(sqlitePath, 'SELECT COUNT(*) FROM Orders')).toEqual([1600])
})

test('a damaged database file stays until the user resets the sample', () => {
  const { sqlitePath } = seedSampleWorkspace()
  writeFileSync(sqlitePath, 'notes of the user')
  expect(() => seedSampleWorkspace()).toThrow('file is not a database. Reset the sample to build it anew.')
  expect(readFileSync(sqlitePath, 'utf8')).toBe('notes of the user')
  seedSampleWorkspace({ force: true })
  expect(query(sqlitePath, 'SELECT COUNT(*) FROM Orders')).toEqual([1600])
})
