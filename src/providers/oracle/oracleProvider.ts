/*
 * Describes to the shared server provider what is particular to Oracle: how to open and test a
 * connection, read its catalog and table definitions, run statements and edit rows. A connection
 * consists of a pool, a user session that borrows from it and the list of running queries. The
 * user's statements go through the user session, whereas the program's own queries go through a
 * separate reader and are refused unless they start as queries.
 */
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import { RunningQueries } from '@/providers/common/runningQueries'
import { type ServerKind, ServerProvider } from '@/providers/common/serverProvider'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession, UserSession } from '@/providers/common/userSession'
import type { SignIn } from '@/providers/oracle/client/serverSession'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { ActiveOracleConnection } from './activeConnection'
import { buildConnectString, DEFAULT_PORT, isConnectString } from './buildConnectString'
import { ServerPool } from './client/serverPool'
import { ServerSession } from './client/serverSession'
import { createOracleRowDriver } from './oracleRowDriver'
import { readCatalog } from './readCatalog'
import { runSql } from './runSql'
import { lendFrom, withReader } from './withSession'

/** Opens a session or a pool. Closing it also closes the tunnel. */
const openOracle = async <Opened extends { close(): Promise<void> }>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  open: (signIn: SignIn) => Promise<Opened>,
  signal?: AbortSignal,
) => {
  const hasTunnel = source.sshTunnel?.enabled
  // Checked before anything is opened. A tunnel needs a single host and port as its target, and a
  // whole connect string may hold several or none in plain sight.
  if (hasTunnel && isConnectString(source.host)) {
    throw new Error('An SSH tunnel needs the server’s host, port and service name in fields of their own.')
  }
  return openServer(
    source,
    secrets,
    {
      label: 'Oracle',
      defaultPort: DEFAULT_PORT,
      open: async ({ host, port }) => {
        // With a tunnel, the host and port given here take the place of the source's, and only its
        // service name remains. Without one, the source goes in untouched, as its host may be a
        // whole connect string.
        const connectString = buildConnectString(hasTunnel ? { ...source, host, port } : source)
        return { opened: await open({ user: source.username, password: secrets.password, connectString }) }
      },
      close: ({ opened }) => opened.close(),
    },
    signal,
  )
}

/**
 * Limits the connecting in a test; a pool has its own, longer limit.
 */
const TEST_TIMEOUT_S = 10
const UNKNOWN_VERSION = 'Oracle Database (Thin Mode)'

/**
 * The first word after any opening brackets decides: (SELECT 1 FROM DUAL) counts as a query, ALTER
 * SESSION doesn't.
 */
const isQuery = (sql: string): boolean => {
  const first = tokenizeSql(sql, 'oracle').find(({ text }) => text !== '(')
  return isWord(first, 'SELECT', 'WITH')
}

const ORACLE: ServerKind<ActiveOracleConnection> = {
  type: 'oracle',
  label: 'Oracle',
  dialect: 'oracle',
  supportsMultiResultSets: false,
  tellsTableDdl: true,
  createRowEditor: (getActive) => createRowEditor(createOracleRowDriver(getActive)),

  // The input carries the password beside the profile, so it serves as both source and secrets. A
  // test takes a single session and needs no pool.
  testConnection: (input) =>
    tryConnection(
      () => openOracle(input, input, (signIn) => ServerSession.open(signIn, TEST_TIMEOUT_S)),
      async ({ opened: session }) => {
        const readBanner = (sql: string) => session.read<{ BANNER: string }>(sql)
        // Not every login may read the version. The other statement still shows that the server answers.
        const [row] = await readBanner('SELECT BANNER FROM V$VERSION WHERE ROWNUM = 1').catch(() =>
          readBanner(`SELECT '${UNKNOWN_VERSION}' AS BANNER FROM DUAL`),
        )
        return row?.BANNER ?? UNKNOWN_VERSION
      },
    ),

  open: async (profile, secrets, signal) => {
    // ServerPool.open signs in once before it returns, so a wrong password fails here and not at
    // the first statement.
    const { opened: pool, close } = await openOracle(profile, secrets, ServerPool.open, signal)
    const userSession = new UserSession('oracle', lendFrom(pool))
    // This close comes from openOracle and ends the tunnel along with the pool; closing the pool
    // alone would leave the tunnel open.
    return { profile, pool, close, userSession, queries: new RunningQueries() }
  },

  readCatalog,
  // A failed read, such as one the login may not do, gives an empty list and so undefined instead
  // of an error. The definition is a CLOB, which the session fetches as text, so it can be trimmed
  // directly.
  readDdl: ({ userSession }, schema, tableName) =>
    userSession.lendOther(async (session) => {
      const sql = "SELECT DBMS_METADATA.GET_DDL('TABLE', :tbl, :own) AS DDL FROM DUAL"
      const rows = await session
        .read<{ DDL: string | null }>(sql, { tbl: tableName, own: schema })
        .catch(() => [])
      return rows[0]?.DDL?.trim()
    }),
  // The catalog holds a single schema, so the name alone finds the table.
  findTable: (tables, _, tableName) => findCatalogTable(tables, '', tableName),

  // The session is described after the statement has ended, so a change of schema by that
  // statement already shows in the answer.
  run: ({ userSession }, request, run) =>
    userSession.lend(
      async (session) => ({ ...(await runSql(session, request, run)), ...tellSession(session) }),
      { signal: run.signal, sql: request.sql },
    ),

  read: async (connection, request, run) => {
    // A change of the schema would first end the transaction that refuses changes.
    if (!isQuery(request.sql)) throw new Error('The program runs only queries by itself.')
    return withReader(connection, (session) => runSql(session, request, run, true), request, run.signal)
  },
}

/**
 * Connecting, looking up and listing connections come from the base class, which works by the
 * description above.
 */
export class OracleProvider extends ServerProvider<ActiveOracleConnection> {
  constructor() {
    super(ORACLE)
  }
}
