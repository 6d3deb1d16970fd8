/*
 * Checks against a running MariaDB that values and type names reach the caller as the server holds
 * them, whatever zone the machine is in. Expressions are read one by one under three zones, then a
 * row that was read serves as the key of an edit. The tests share one connection and the table
 * `shop.visits`, whose first row gets a new note in each zone.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import type { CellValue } from '@/shared/data/cellValue'
import { connectProvider } from './testing/testProvider'

describeWithMariadb('values of a MySQL server', async (server) => {
  // The three keys differ only by 1 in `number` or by a tenth in `amount`. As JavaScript numbers
  // they would be the same: 9007199254740993 rounds to 9007199254740992, and both amounts round to
  // one value. An edit that took this way would hit more than one row.
  const { provider, run, read } = await connectProvider(
    server,
    `SET sql_mode = ''; CREATE DATABASE shop;
     CREATE TABLE shop.visits (
       at datetime(6), number bigint, day date, seen timestamp(3), amount decimal(30, 10), note varchar(40),
       PRIMARY KEY (at, number, day, seen, amount));
     INSERT INTO shop.visits VALUES
       ('2024-03-31 02:30:00.123456', 9007199254740993, '2024-01-15', '2024-03-31 12:30:00', 12345678901234567890.1, 'old'),
       ('2024-03-31 02:30:00.123456', 9007199254740992, '2024-01-15', '2024-03-31 12:30:00', 12345678901234567890.1, 'old'),
       ('2024-03-31 02:30:00.123456', 9007199254740993, '2024-01-15', '2024-03-31 12:30:00', 12345678901234567890.2, 'old')`,
  )
  await provider.getCatalog('test')
  // Gives the machine its own zone back, so that a stubbed one doesn't reach the next test.
  afterEach(() => vi.unstubAllEnvs())

  describe.each(['UTC', 'Europe/Berlin', 'America/New_York'])('on a machine in %s', (zone) => {
    // A number stays a number only where a double holds it: 42 does, but 9007199254740993 is 2^53
    // + 1 and comes as text. Decimals come as text too, so 1.10 keeps its zero. Of a time's
    // fraction, zeros behind the milliseconds go: .123450 becomes .12345, while .500 stays.
    test.each<[string, CellValue]>([
      ["DATE '2024-01-15'", '2024-01-15'],
      // In Berlin this hour doesn't exist.
      ["TIMESTAMP '2024-03-31 02:30:00'", '2024-03-31T02:30:00.000Z'],
      ["TIMESTAMP '2024-01-15 10:00:00.500'", '2024-01-15T10:00:00.500Z'],
      ["CAST('2024-01-15 10:00:00.12345' AS datetime(6))", '2024-01-15T10:00:00.12345Z'],
      ["CAST('0000-00-00' AS date)", '0000-00-00'],
      ["TIME '-100:00:00'", '-100:00:00'],
      ['42', 42],
      ['9007199254740993', '9007199254740993'],
      ['-9007199254740993', '-9007199254740993'],
      ['18446744073709551615', '18446744073709551615'],
      ['CAST(1.1 AS decimal(10, 2))', '1.10'],
      ['0.1e0', 0.1],
      ['1.7976931348623157e308', 1.7976931348623157e308],
      ['TRUE', 1],
      ["CAST('ünï 😀' AS char)", 'ünï 😀'],
      [`JSON_OBJECT('id', 12345678901234567890)`, '{"id": 12345678901234567890}'],
      ["X'0102'", '<BLOB 2 bytes>'],
      ['NULL', null],
    ])('%s arrives as it is stored', async (sql, value) => {
      vi.stubEnv('TZ', zone)
      expect(await read(`SELECT ${sql} AS value`)).toEqual([{ value }])
    })

    test('a row is found again by its times and large numbers', async () => {
      vi.stubEnv('TZ', zone)
      // The larger number comes first, and of its two rows the smaller amount, so this is the row
      // with 9007199254740993 and the amount ending in .1.
      const [row] = await read('SELECT * FROM shop.visits ORDER BY number DESC, amount')
      const applied = await provider.rowEditor.applyTableEdits({
        connectionId: 'test',
        schema: 'shop',
        tableName: 'visits',
        primaryKeyColumns: ['at', 'number', 'day', 'seen', 'amount'],
        updates: [{ primaryKey: row ?? {}, column: 'note', newValue: zone, oldValue: null }],
      })
      expect(applied).toMatchObject({ ok: true, rowsAffected: 1 })
      const notes = await read('SELECT note FROM shop.visits ORDER BY number DESC, amount')
      // Only the first row in the same order may have changed. Each zone writes its own name, so a
      // note left by the zone before can't pass for this one.
      expect(notes).toEqual([{ note: zone }, { note: 'old' }, { note: 'old' }])
    })
  })

  test('columns carry the names that the catalog gives their types', async () => {
    const types =
      `tinyint smallint mediumint int bigint decimal float double bit date datetime timestamp time year
      char varchar(9) text binary varbinary(9) blob enum('a') set('a') json uuid inet6 point`.split(/\s+/)
    const definitions = types.map((type, index) => `c${index} ${type} NULL`)
    // A row without values needs each column to accept null, which is why the definitions say so.
    const { resultSets } = await run(
      `CREATE TABLE shop.types (${definitions.join(', ')}); INSERT INTO shop.types () VALUES (); SELECT * FROM shop.types`,
    )
    const names = resultSets.at(-1)?.columns.map(({ dataType }) => dataType)
    // The catalog's names have no sizes or members: `varchar(9)` is expected as `varchar`,
    // `enum('a')` as `enum`.
    expect(names).toEqual(types.map((type) => type.replace(/\(.*/, '')))
  })
})
