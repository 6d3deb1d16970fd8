import { expect, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { connectProvider } from './testing/testProvider'

describeWithMariadb('a MySQL server in another time zone', async (server) => {
  await connectProvider(server, "SET GLOBAL time_zone = '+05:30'")
  const { provider, read } = await connectProvider(
    server,
    `CREATE DATABASE shop;
     CREATE TABLE shop.visits (seen timestamp PRIMARY KEY, gone timestamp NULL, noted datetime DEFAULT now());
     INSERT INTO shop.visits (seen) VALUES ('2024-01-15 02:00:00')`,
  )
  await provider.getCatalog('test')

  test('times are read, found and written by its clock, as its other clients do', async () => {
    const seen = '2024-01-15T02:00:00.000Z'
    expect(await read('SELECT seen FROM shop.visits')).toEqual([{ seen }])
    await provider.rowEditor.applyTableEdits({
      connectionId: 'test',
      schema: 'shop',
      tableName: 'visits',
      primaryKeyColumns: ['seen'],
      updates: [{ primaryKey: { seen }, column: 'gone', newValue: seen, oldValue: null }],
    })
    const stored = await read(
      `SELECT unix_timestamp(gone) AS gone, round(timestampdiff(SECOND, utc_timestamp(), noted) / 1800e0) / 2 AS ahead
       FROM shop.visits`,
    )
    expect(stored).toEqual([{ gone: Date.parse('2024-01-15T02:00:00+05:30') / 1000, ahead: 5.5 }])
  })
})
