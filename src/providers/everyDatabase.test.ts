import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaDdlOperation } from '@/shared/data/schemaDdl'
import { ProviderRegistry } from './registry/providerRegistry'
import { describeWithMariadb } from './testing/describeWithMariadb'
import { describeServerProfile } from './testing/openTestConnection'
import { startPostgres } from './testing/startPostgres'
import { describeTestProfile } from './testing/testProfile'

/** What a user may expect of every database, without knowing which one it is. */
const checkDatabase = (profile: ConnectionProfile, password: string, schema: string, setUp: string) => {
  const registry = new ProviderRegistry({
    get: async () => profile,
    getSecrets: async () => ({ password }),
    touchLastConnected: async () => {},
  })
  const connectionId = profile.id
  const run = (sql: string) => registry.executeQuery({ connectionId, sql })
  const visits = { connectionId, schema, tableName: 'Site Visits' }
  const key = { Number: '9007199254740993', At: '2024-03-31T02:30:00.000Z' }
  const row = { ...key, Note: `it's 5\\" "wide" 😀`, Guests: 2, Rating: 0.1 }

  beforeAll(async () => {
    vi.stubEnv('TZ', 'Europe/Berlin')
    expect((await run(setUp)).error).toBeUndefined()
    await registry.getCatalog(connectionId, true)
  })
  afterAll(async () => {
    await registry.disconnectAll()
    vi.unstubAllEnvs()
  })

  test('a row is stored and shown as it was typed', async () => {
    const { Number: number, ...rest } = row
    const inserted = await registry.insertTableRow({ ...visits, values: { number, ...rest } })
    expect(inserted).toMatchObject({ ok: true, rowsAffected: 1, insertedRow: { ...row, State: 'new' } })
    const { resultSets } = await registry.previewTable(visits)
    expect(resultSets).toMatchObject([{ rows: [{ ...row, State: 'new' }], truncated: false }])
  })

  test('an edit finds its row, and rows that triggers write don’t count', async () => {
    const update = { primaryKey: key, column: 'Guests', newValue: 3, oldValue: 2 }
    const request = { ...visits, primaryKeyColumns: ['Number', 'At'], updates: [update] }
    expect(await registry.applyTableEdits(request)).toMatchObject({ ok: true, rowsAffected: 1 })
    const primaryKey = { ...key, Number: '9007199254740992' }
    const missing = { ...request, updates: [{ ...update, primaryKey }] }
    expect(await registry.applyTableEdits(missing)).toMatchObject({ ok: true, rowsAffected: 0 })
    expect((await registry.previewTable(visits)).resultSets[0]?.rows).toMatchObject([{ Guests: 3 }])
  })

  test('a refused row names its column and leaves nothing', async () => {
    const refused = await registry.insertTableRow({ ...visits, values: { ...row, Number: 1, State: null } })
    expect(refused).toMatchObject({ ok: false, rowsAffected: 0, failedColumn: 'State' })
    expect((await registry.previewTable(visits)).resultSets[0]?.rowCount).toBe(1)
  })

  test('one row is deleted, by its whole key', async () => {
    const remove = (primaryKeyValues: Partial<typeof key>) =>
      registry.deleteTableRow({ ...visits, primaryKeyValues })
    expect(await remove({ Number: key.Number })).toMatchObject({
      error: 'Missing primary key value for column "At".',
    })
    expect(await remove(key)).toMatchObject({ ok: true, rowsAffected: 1 })
    expect(await remove(key)).toMatchObject({ ok: true, rowsAffected: 0 })
  })

  test('a row that changes keeps its place in its table', async () => {
    await run(`CREATE TABLE places (id int PRIMARY KEY, note varchar(9));
      INSERT INTO places VALUES (1, 'a'), (2, 'b'); UPDATE places SET note = 'new' WHERE id = 1`)
    await registry.getCatalog(connectionId, true)
    const { resultSets } = await registry.previewTable({ connectionId, schema, tableName: 'places' })
    expect(resultSets[0]?.rows.map(({ id }) => id)).toEqual([1, 2])
  })

  test('page by page, all rows of a table or view come once, however alike they sort', async () => {
    const rows = Array.from({ length: 3000 }, (_, id) => `(${id}, ${id % 3})`)
    await run(`CREATE TABLE keyed (id int PRIMARY KEY, kind int); INSERT INTO keyed VALUES ${rows};
      CREATE TABLE keyless AS SELECT * FROM keyed; CREATE VIEW seen AS SELECT * FROM keyless`)
    await registry.getCatalog(connectionId, true)
    const sortBy = [{ column: 'kind', direction: 'DESC' as const }]
    for (const tableName of ['keyed', 'keyless', 'seen']) {
      const ids = new Set<unknown>()
      for (const page of [1, 2, 3, 4, 5, 6]) {
        const { resultSets } = await registry.previewTable({ connectionId, schema, tableName, sortBy, page })
        for (const { id } of resultSets[0]?.rows ?? []) ids.add(id)
      }
      expect([tableName, ids.size]).toEqual([tableName, 3000])
    }
  })

  test('a result has a column for each that was asked for, also without rows', async () => {
    const sql = 'SELECT id, id, entry AS "ID" FROM log'
    const [full] = (await run(`${sql} WHERE id = 1;`)).resultSets
    expect(full?.rows).toEqual([{ id: 1, id_2: 1, ID: 'changed' }])
    const [empty] = (await run(`${sql} WHERE id < 0 -- none`)).resultSets
    expect(empty).toMatchObject({ rows: [], rowCount: 0, truncated: false })
    expect(empty?.columns.map(({ name }) => name)).toEqual(['id', 'id_2', 'ID'])
  })

  test('what a run sets up is there for the next one, whatever the program reads meanwhile', async () => {
    await run('CREATE TEMPORARY TABLE own (id int)')
    await registry.getCatalog(connectionId, true)
    await registry.previewTable(visits)
    expect((await run('SELECT id FROM own')).resultSets).toHaveLength(1)
  })

  test('a change of the schema leaves an open transaction of the user alone', async () => {
    const operation: SchemaDdlOperation = {
      kind: 'add_column',
      columnName: 'extra?',
      dataType: 'int',
      nullable: true,
    }
    const request = { connectionId, schema, tableName: 'log', operation, confirmed: true }
    const begun = await run("BEGIN; UPDATE log SET entry = 'undone'")
    expect([begun.isUncommitted, registry.listSessions()[0]?.isInTransaction]).toEqual([true, true])
    expect(await registry.applySchemaDdl(request)).toMatchObject({
      ok: false,
      error: expect.stringContaining('run COMMIT or ROLLBACK, then try again.'),
    })
    expect((await run('ROLLBACK')).isUncommitted).toBeUndefined()
    expect((await run("SELECT id FROM log WHERE entry = 'undone'")).resultSets[0]?.rows).toEqual([])
    expect(await registry.applySchemaDdl(request)).toMatchObject({ ok: true })
    expect((await run('SELECT * FROM log')).resultSets[0]?.columns).toHaveLength(3)
  })

  test('a table too long to count shows its page all the same', async () => {
    await run(
      'CREATE TABLE digits (d int); INSERT INTO digits VALUES (0),(1),(2),(3),(4),(5),(6),(7),(8),(9)',
    )
    const names = 'abcdefghijkl'.split('')
    const endless = `SELECT a.d FROM ${names.map((name) => `digits ${name}`).join(', ')}`
    const { error, resultSets } = await run(endless)
    expect(error).toBeUndefined()
    expect(resultSets).toMatchObject([{ rowCount: 500, truncated: true, totalRowCountEstimate: undefined }])
    expect((await run('SELECT d FROM digits')).resultSets[0]?.rowCount).toBe(10)
  })

  test('a failure tells what is wrong, and the next run works', async () => {
    expect(await run('SELECT * FROM nowhere')).toMatchObject({
      resultSets: [],
      error: expect.stringContaining('nowhere'),
    })
    expect((await run("UPDATE log SET entry = 'x' WHERE id = 1")).resultSets).toMatchObject([
      { columns: [], rows: [], affectedRows: 1 },
    ])
  })

  test('a table’s script makes the table anew, with its own numbers', async () => {
    const ddl = await registry.getTableDdl(connectionId, schema, 'log')
    expect((await run('DROP TABLE log')).error).toBeUndefined()
    expect((await run(ddl)).error).toBeUndefined()
    await run(LOG)
    expect((await run('SELECT id FROM log')).resultSets[0]?.rowCount).toBe(2)
  })
}

const COLUMNS = `"Number" bigint, "At" timestamp NOT NULL, "Note" varchar(40), "Guests" int,
  "Rating" double precision, "State" varchar(9) NOT NULL DEFAULT 'new', PRIMARY KEY ("Number", "At")`
const LOG = "INSERT INTO log (entry) VALUES ('changed'), ('changed')"

describe('SQLite', () => {
  const profile = describeTestProfile({ type: 'sqlite', filePath: ':memory:' })
  const triggers = ['INSERT', 'UPDATE', 'DELETE'].map(
    (event) => `CREATE TRIGGER on_${event} AFTER ${event} ON "Site Visits" BEGIN ${LOG}; END`,
  )
  checkDatabase(
    profile,
    '',
    'main',
    [
      'CREATE TABLE log (id integer PRIMARY KEY, entry text)',
      `CREATE TABLE "Site Visits" (${COLUMNS})`,
      ...triggers,
    ].join(';'),
  )
})

describe('PostgreSQL', async () => {
  const server = await startPostgres()
  checkDatabase(
    describeServerProfile(server, { type: 'postgres' }),
    server.password,
    'public',
    `CREATE TABLE "Site Visits" (${COLUMNS}); CREATE TABLE log (id serial PRIMARY KEY, entry text);
     CREATE FUNCTION note() RETURNS trigger LANGUAGE plpgsql AS $$ BEGIN ${LOG}; RETURN NULL; END $$;
     CREATE TRIGGER noted AFTER INSERT OR UPDATE OR DELETE ON "Site Visits" FOR EACH ROW EXECUTE FUNCTION note()`,
  )
})

describeWithMariadb('MySQL', (server) => {
  const triggers = ['INSERT', 'UPDATE', 'DELETE'].map(
    (event) => `CREATE TRIGGER on_${event} AFTER ${event} ON \`Site Visits\` FOR EACH ROW ${LOG}`,
  )
  checkDatabase(
    describeServerProfile(server, { type: 'mysql' }),
    server.password,
    'shop',
    [
      'CREATE DATABASE shop; USE shop; CREATE TABLE log (id int AUTO_INCREMENT PRIMARY KEY, entry text)',
      `CREATE TABLE \`Site Visits\` (${COLUMNS.replaceAll('"', '`').replace('timestamp', 'datetime')})`,
      ...triggers,
    ].join(';'),
  )
})
