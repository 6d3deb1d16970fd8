/*
 * Takes infinities through every kind of row edit on a real database file: update, insert and
 * delete, with the word both as a value and as a primary key. A final query shows what the edits
 * left.
 */
import { expect, onTestFinished, test } from 'vitest'
import { SqliteProvider } from './sqliteProvider'
import { describeProfile, makeDatabaseFile } from './testing/testDatabase'

// SQLite reads 9e999 as too large for a double and stores an infinity, which the results show as a
// word.
test('an infinity stays a number in a column of numbers, and a word among texts', async () => {
  const provider = new SqliteProvider()
  const profile = describeProfile(
    makeDatabaseFile(`CREATE TABLE bands (upto REAL PRIMARY KEY, start NUMERIC, name TEXT);
      INSERT INTO bands VALUES (9e999, 1, 'top'), (-9e999, 1, 'bottom')`),
  )
  await provider.connect(profile)
  await provider.getCatalog(profile.id)
  onTestFinished(() => provider.disconnect(profile.id))
  const { rowEditor } = provider
  const table = { connectionId: profile.id, schema: 'main', tableName: 'bands' }

  // The key has to reach the engine as a number: the text 'Infinity' would match no row in a REAL
  // column.
  const edit = { primaryKey: { upto: 'Infinity' }, oldValue: null }
  const updates = [
    { ...edit, column: 'start', newValue: '-Infinity' },
    { ...edit, column: 'name', newValue: 'Infinity' },
  ]
  const request = { ...table, primaryKeyColumns: ['upto'], updates }
  const { sqlPreview } = await rowEditor.previewTableEdits(request)
  // Both updates are for the same row, so one row is affected, not two.
  expect(await rowEditor.applyTableEdits(request)).toMatchObject({ rowsAffected: 1, sqlPreview })
  await rowEditor.insertTableRow({ ...table, values: { upto: 5, start: 'Infinity' } })
  await rowEditor.deleteTableRow({ ...table, primaryKeyValues: { upto: '-Infinity' } })

  const sql = 'SELECT * FROM bands ORDER BY upto'
  expect((await provider.executeQuery({ connectionId: profile.id, sql })).resultSets[0]?.rows).toEqual([
    { upto: 5, start: 'Infinity', name: null },
    { upto: 'Infinity', start: '-Infinity', name: 'Infinity' },
  ])
})
