import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { rowsOf } from '@/providers/sqlServer/testing/answers'
import { answerCatalog } from '@/providers/sqlServer/testing/sampleCatalog'
import { startTdsServer } from '@/providers/sqlServer/testing/startTdsServer'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { startPostgres } from '@/providers/testing/startPostgres'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'

isolateStorage()
const postgres = await startPostgres()
const sqlServer = await startTdsServer()

/** The keys differ only where a double can't tell them apart. */
const ORDERS = `CREATE TABLE orders (customer numeric(20), amount numeric(8,2));
  INSERT INTO orders VALUES (9007199254740992, 1.25), (9007199254740993, 2.50), (9007199254740993, 4.00), (7, 8.00);`
const CUSTOMERS = `CREATE TABLE customers (id decimal(20), region char(1));
  INSERT INTO customers VALUES (9007199254740992, 'a'), (9007199254740993, 'b'), (7, 'b');`
const REGIONS =
  "CREATE TABLE regions (code text, title text); INSERT INTO regions VALUES ('a', 'North'), ('b', 'Süd');"
const JOIN = `SELECT title, count(*) AS orders, sum(amount)::float8 AS amount
  FROM orders JOIN customers ON id = customer JOIN regions ON code = region GROUP BY title ORDER BY title`

const startPage = () => {
  const { workbench, services } = createTestPage()
  onTestFinished(async () => {
    await services.federationService.closeAllSessions()
    await services.providerRegistry.disconnectAll()
  })
  return workbench
}

/** Of a saved query that has more. */
const stageTwoRows = async (server: Omit<ConnectionProfileInput, 'name'>, savedQuerySql: string) => {
  const workbench = startPage()
  await workbench.connections.save({ id: 'server', name: 'server', ...server, encryptTls: false })
  const { sessionId, connectionId } = await workbench.federation.createSession()
  const { source } = await workbench.federation.addSource({
    sessionId,
    rowBudget: 2,
    source: { kind: 'saved_query', connectionId: 'server', savedQuerySql },
  })
  expect(source.truncated).toBe(true)
  const { resultSets } = await workbench.query.execute({ connectionId, sql: `SELECT * FROM ${source.alias}` })
  return resultSets[0]?.rows
}

describeWithMariadb('two servers and a file', (mariadb) => {
  test('join in a sandbox as they do inside one engine', async () => {
    const workbench = startPage()
    const read = async (connectionId: string, sql: string) => {
      const { resultSets, error } = await workbench.query.execute({ connectionId, sql })
      expect(error).toBeUndefined()
      return resultSets.at(-1)?.rows
    }
    mkdirSync(getStorageDir(), { recursive: true })
    const filePath = join(getStorageDir(), 'regions.csv')
    writeFileSync(filePath, 'code,title\na,North\nb,Süd\n')
    const plain = { encryptTls: false }
    await workbench.connections.save({
      id: 'pg',
      name: 'pg',
      type: 'postgres',
      database: 'postgres',
      ...postgres,
      ...plain,
    })
    await workbench.connections.save({
      id: 'my',
      name: 'my',
      type: 'mysql',
      database: 'mysql',
      ...mariadb,
      ...plain,
    })
    await workbench.connections.save({ id: 'csv', name: 'csv', type: 'csv', filePath })
    await read('pg', ORDERS + CUSTOMERS + REGIONS)
    await read('my', CUSTOMERS)

    const session = await workbench.federation.createSession()
    for (const [connectionId, tableName] of Object.entries({
      pg: 'orders',
      my: 'customers',
      csv: 'regions',
    })) {
      await workbench.federation.addSource({
        sessionId: session.sessionId,
        source: { kind: 'table', connectionId, tableName },
      })
    }
    const expected = await read('pg', JOIN)
    expect(expected).toHaveLength(2)
    expect(await read(session.connectionId, JOIN)).toEqual(expected)
  })

  test.each([
    ['SELECT seq FROM seq_1_to_9 ORDER BY seq DESC', [{ seq: 9 }, { seq: 8 }]],
    ['SELECT seq FROM seq_1_to_9 ORDER BY seq DESC LOCK IN SHARE MODE', [{ seq: 9 }, { seq: 8 }]],
    ['SELECT seq FROM seq_1_to_9 ORDER BY seq DESC FOR UPDATE', [{ seq: 9 }, { seq: 8 }]],
    [
      'SELECT * FROM seq_1_to_9 a JOIN seq_1_to_9 b ON b.seq = a.seq',
      [
        { seq: 1, seq_2: 1 },
        { seq: 2, seq_2: 2 },
      ],
    ],
  ])('a saved query is staged with the rows that it gives first: %s', async (sql, rows) => {
    expect(await stageTwoRows({ type: 'mysql', database: 'mysql', ...mariadb }, sql)).toEqual(rows)
  })
})

test.each([
  [8155, "No column name was specified for column 1 of '_all_fed_src'."],
  [8156, "The column 'n' was specified multiple times for '_all_fed_src'."],
])('a union that SQL Server refuses as a derived table is staged as it is: %i', async (number, text) => {
  const union = 'SELECT COUNT(*) FROM a UNION ALL SELECT COUNT(*) FROM b UNION ALL SELECT COUNT(*) FROM c'
  sqlServer.answerWith((request) => {
    if (request.sql === union) return [rowsOf({ n: 'int' }, [1], [2], [3])]
    return request.sql.includes(union) ? [{ kind: 'error', number, text }] : answerCatalog(request)
  })
  const { host, port, username, password } = sqlServer
  expect(await stageTwoRows({ type: 'sqlserver', host, port, username, password }, union)).toEqual([
    { n: 1 },
    { n: 2 },
  ])
})
