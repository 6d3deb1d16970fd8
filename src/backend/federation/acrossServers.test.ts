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

/** The same moment, as each source writes it. */
const VISITS = {
  pg: `CREATE TABLE visits (day date, moment timestamptz); INSERT INTO visits VALUES ('2025-01-02', '2025-01-02 13:00+01');`,
  my: `CREATE TABLE visits (day date, moment timestamp); SET time_zone = '+02:00';
    INSERT INTO visits VALUES ('2025-01-02', '2025-01-02 14:00');`,
  lite: `CREATE TABLE visits (day date, moment datetime); INSERT INTO visits VALUES ('2025-01-02', '2025-01-02 12:00:00');`,
}

const startPage = () => {
  const { workbench, services } = createTestPage()
  onTestFinished(async () => {
    await services.federationService.closeAllSessions()
    await services.providerRegistry.disconnectAll()
  })
  return workbench
}

/** Stages two rows of a saved query that has more. */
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

describeWithMariadb('two servers and their files', (mariadb) => {
  const connect = async (csv: string) => {
    const workbench = startPage()
    const read = async (connectionId: string, sql: string) => {
      const { resultSets, error } = await workbench.query.execute({ connectionId, sql })
      expect(error).toBeUndefined()
      return resultSets.at(-1)?.rows
    }
    const session = await workbench.federation.createSession()
    const stage = (connectionId: string, tableName: string, alias = tableName) =>
      workbench.federation.addSource({
        sessionId: session.sessionId,
        alias,
        source: { kind: 'table', connectionId, tableName },
      })
    mkdirSync(getStorageDir(), { recursive: true })
    const filePath = join(getStorageDir(), 'regions.csv')
    writeFileSync(filePath, csv)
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
    return { workbench, read, stage, sandbox: session.connectionId }
  }

  test('join in a sandbox as they do inside one engine', async () => {
    const { read, stage, sandbox } = await connect('code,title\na,North\nb,Süd\n')
    await read('pg', ORDERS + CUSTOMERS + REGIONS)
    await read('my', CUSTOMERS)
    await stage('pg', 'orders')
    await stage('my', 'customers')
    await stage('csv', 'regions')
    const expected = await read('pg', JOIN)
    expect(expected).toHaveLength(2)
    expect(await read(sandbox, JOIN)).toEqual(expected)
  })

  test('agree on a sum to the cent', async () => {
    const { workbench, read, stage, sandbox } = await connect('month,total\n')
    await read(
      'pg',
      `CREATE TABLE ledger (month char(5), amount numeric(12, 2));
       INSERT INTO ledger SELECT 'M' || n % 12, (n * 7919 % 100000) / 100.0 FROM generate_series(1, 6000) n`,
    )
    const totals = await read(
      'pg',
      'SELECT trim(month) AS month, sum(amount) AS total FROM ledger GROUP BY 1',
    )
    const rows = totals?.map(({ month, total }) => `('${month}', ${total})`).join()
    await read(
      'my',
      `CREATE TABLE totals (month char(5), total decimal(12, 2)); INSERT INTO totals VALUES ${rows}`,
    )
    const lines = totals?.map(({ month, total }) => `${month},${total}\n`)
    writeFileSync(join(getStorageDir(), 'totals.csv'), `month,total\n${lines?.join('')}`)
    await workbench.connections.save({
      id: 'csv',
      name: 'csv',
      type: 'csv',
      filePath: join(getStorageDir(), 'totals.csv'),
    })
    await stage('pg', 'ledger')
    await stage('my', 'totals', 'my')
    await stage('csv', 'totals', 'csv')
    const differing = `SELECT month, sum(amount) - my.total AS rest
      FROM ledger JOIN my USING (month) JOIN csv USING (month)
      GROUP BY month, my.total, csv.total HAVING sum(amount) <> my.total OR sum(amount) <> csv.total`
    expect(await read(sandbox, 'SELECT * FROM ledger JOIN csv USING (month)')).toHaveLength(500)
    expect(await read(sandbox, differing)).toEqual([])
    await read('pg', "UPDATE ledger SET amount = amount + 0.01 WHERE ctid = '(0,1)'")
    await stage('pg', 'ledger', 'changed')
    expect(await read(sandbox, differing.replaceAll('ledger', 'changed'))).toEqual([
      { month: 'M1', rest: '0.01' },
    ])
  })

  test('agree where amounts and rates meet', async () => {
    const { read, stage, sandbox } = await connect('code,title\na,North\n')
    await read(
      'pg',
      `CREATE TABLE prices (amount numeric(8,2)); INSERT INTO prices VALUES (1.08), (250.50), (12);
       CREATE TABLE rates (rate numeric(12,6)); INSERT INTO rates VALUES (1.084312), (1.08), (0.5)`,
    )
    await stage('pg', 'prices')
    expect(await read(sandbox, "SELECT string_agg(amount, ' + ') AS texts FROM prices")).toEqual([
      { texts: '1.08 + 250.50 + 12.00' },
    ])
    await stage('pg', 'rates')
    const differing: string[] = []
    for (const sql of [
      'SELECT amount AS v FROM prices UNION ALL SELECT rate FROM rates',
      'SELECT sum(amount) AS v FROM prices UNION ALL SELECT sum(rate) FROM rates',
      'SELECT round(amount * 1.19, 2) AS v FROM prices UNION ALL SELECT rate FROM rates',
      'SELECT amount * amount * rate * rate AS v FROM prices, rates UNION ALL SELECT count(*) FROM rates',
      'SELECT rate AS v FROM rates EXCEPT SELECT amount FROM prices',
      'SELECT rate AS v FROM rates WHERE rate IN (SELECT amount FROM prices)',
      'SELECT greatest(amount, rate) AS v FROM prices, rates',
      'SELECT coalesce(nullif(amount, 12), rate) AS v FROM prices, rates',
      'SELECT CASE WHEN amount > rate THEN rate ELSE amount END AS v FROM prices, rates',
    ]) {
      const ask = async (id: string) =>
        (await read(id, `SELECT v::float8 AS v FROM (${sql}) AS t ORDER BY 1`))?.map(({ v }) => v)
      if (JSON.stringify(await ask(sandbox)) !== JSON.stringify(await ask('pg'))) differing.push(sql)
    }
    expect(differing).toEqual([])
    expect(await read(sandbox, 'SELECT amount, amount * 2.0 AS double FROM prices')).toEqual([
      { amount: '1.08', double: '2.16' },
      { amount: '250.50', double: '501.00' },
      { amount: '12.00', double: '24.00' },
    ])
  })

  test('agree on a day and on a moment', async () => {
    const { workbench, read, stage, sandbox } = await connect('day,moment\n2025-01-02,2025-01-02 12:00:00\n')
    const filePath = join(getStorageDir(), 'visits.sqlite')
    writeFileSync(filePath, '')
    await workbench.connections.save({ id: 'lite', name: 'lite', type: 'sqlite', filePath })
    for (const [connectionId, sql] of Object.entries(VISITS)) {
      await read(connectionId, sql)
      await stage(connectionId, 'visits', connectionId)
    }
    await stage('csv', 'regions', 'csv')
    const day = '2025-01-02'
    const sql = `SELECT day, moment FROM pg JOIN my USING (day, moment) JOIN lite USING (day, moment) JOIN csv USING (day, moment)
      WHERE day = '${day}' AND day BETWEEN '2025-01-01' AND '${day}' AND day LIKE '2025-01%'`
    expect(await read(sandbox, sql)).toEqual([{ day, moment: `${day}T12:00:00.000Z` }])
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
