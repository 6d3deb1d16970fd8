import { expect, test, vi } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { connectProvider } from './testing/testProvider'

vi.stubEnv('TZ', 'America/New_York')

describeWithMariadb('a MySQL server with summer time', async (server) => {
  vi.unstubAllEnvs()
  const { provider, run, read } = await connectProvider(
    server,
    `SET sql_mode = ''; CREATE DATABASE shop;
     CREATE TABLE shop.visits (
       seen timestamp PRIMARY KEY, gone timestamp(6) NULL, planned datetime, noted datetime DEFAULT now());
     INSERT INTO shop.visits (seen, planned) VALUES
       ('2024-01-15 02:00:00', '2024-01-15 02:00:00'), ('2024-07-15 02:00:00', '2024-07-15 02:00:00'), (0, NULL)`,
  )
  await provider.getCatalog('test')
  const winter = '2024-01-15T07:00:00.000Z'
  const summer = '2024-07-15T06:00:00.000Z'

  test('shows the instants of a TIMESTAMP in UTC, and a DATETIME as it is stored', async () => {
    expect(await read('SELECT seen, planned FROM shop.visits ORDER BY seen')).toEqual([
      { seen: '0000-00-00 00:00:00', planned: null },
      { seen: winter, planned: '2024-01-15T02:00:00.000Z' },
      { seen: summer, planned: '2024-07-15T02:00:00.000Z' },
    ])
  })

  test('takes them back in UTC, while NOW() stays the time of its own clock', async () => {
    const gone = '2024-07-15T06:30:00.123456Z'
    const applied = await provider.rowEditor.applyTableEdits({
      connectionId: 'test',
      schema: 'shop',
      tableName: 'visits',
      primaryKeyColumns: ['seen'],
      updates: [{ primaryKey: { seen: summer }, column: 'gone', newValue: gone, oldValue: null }],
    })
    expect(applied).toMatchObject({ ok: true, rowsAffected: 1 })
    const stored = `SELECT gone, unix_timestamp(gone) AS seconds, timestampdiff(MINUTE, now(), noted) AS ahead
      FROM shop.visits WHERE gone IS NOT NULL`
    expect(await read(stored)).toEqual([{ gone, seconds: '1721025000.123456', ahead: 0 }])
  })

  test('follows the zone that the user sets,', async () => {
    const select = 'SELECT seen FROM shop.visits WHERE seen BETWEEN 20240101 AND 20240301'
    for (const zone of ['+05:30', 'SYSTEM']) {
      const { resultSets } = await run(`SET time_zone = '${zone}'; ${select}`)
      expect(resultSets.at(-1)?.rows).toEqual([{ seen: winter }])
    }
  })
})
