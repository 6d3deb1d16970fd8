/*
 * Replaces the network layer inside the oracledb client, so that tests can script answers while
 * the client's own encoding and decoding still run. A message goes to the replaced
 * _processMessage. An execute is logged with its binds, answered by the test's function, and the
 * answer is written into the message and its statement as if it had been read from the wire. Maps
 * keyed by connection, message and statement carry what later calls need: a running call to
 * interrupt, an answer to repeat, rows without end. The prototypes are shared, so they are
 * restored when the test ends.
 */
import { createRequire } from 'node:module'
import { setImmediate } from 'node:timers/promises'
import type { DbType } from 'oracledb'
import { onTestFinished, vi } from 'vitest'
import { captureBytes, type WireBuffer, writeValue } from './wireValues'

/** What the server answers to one statement. */
export interface ScriptedAnswer {
  /** Absent for a statement that returns no rows. */
  columns?: [name: string, type: DbType][]
  /** Numbers as text, so that they keep all their digits; dates as the results show them. */
  rows?: unknown[][]
  /** The rows come again and again. */
  isEndless?: boolean
  affectedRows?: number
  /**
   * Given back through the return binds, as for RETURNING ROWID INTO.
   */
  rowId?: string
  hasCompilationErrors?: boolean
  /**
   * Becomes the warning of the message, in place of one about compilation errors if both are set.
   */
  notice?: string
}

export interface SentStatement {
  sql: string
  /** As the server understands them. */
  binds: Record<string, [type: string, value: unknown]>
  autoCommit: boolean
}

interface Variable {
  type: DbType
  maxSize: number
  /**
   * For a bind the first entry is its value. For a column there is one entry for each row.
   */
  values: unknown[]
  fetchInfo?: object
}

interface Statement {
  sql: string
  isPlSql: boolean
  bindInfoList: { bindName: string; isReturnBind: boolean; bindVar: Variable }[]
  queryVars: Variable[]
  numQueryVars: number
  bufferRowCount: number
  moreRowsToFetch: boolean
  /**
   * Set when the client wants to name the types itself. Then the rows have to wait until it asks
   * again.
   */
  requiresDefine: boolean
  rowCount?: number
}

interface Message {
  connection: { _protocol: Protocol; currentSchema: string }
  statement: Statement
  options: { autoCommit?: boolean }
  resultSet: { metaData: unknown[] }
  resultSetsToSetup: unknown[]
  inFetch: boolean
  errorInfo: object
  warning?: Error
  /** What is written to a large object, before the statement that has it as a value. */
  sourceLobImpl?: object
  data?: string
  preProcess(): void
  postProcess(): Promise<void>
  processColumnData(buffer: WireBuffer, variable: Variable): unknown
  writeBindParamsColumn(buffer: WireBuffer, variable: Variable, value: unknown): void
}

interface Protocol {
  caps: object
  nsi: { connected: boolean }
  txnInProgress: boolean
  _processMessage(message: Message): Promise<void>
  _raiseException(message: Message): never
  breakMessage(): void
}

/**
 * The client's inner modules are loaded through require, so they are the same cached objects that
 * the client uses. Spies on other copies would have no effect.
 */
const load = createRequire(import.meta.url)
const { NetworkSession } = load('oracledb/lib/thin/sqlnet/networkSession.js')
const errors = load('oracledb/lib/errors.js')
const protocol: Protocol = load('oracledb/lib/thin/protocol/protocol.js').prototype

const CANCELLED = 'ORA-01013: user requested cancel of current operation'
/**
 * One shared object, which execute recognizes by identity to tell a cut line from an error of the
 * server.
 */
const LINE_CUT: Error = errors.getErr(errors.ERR_CONNECTION_CLOSED)

/**
 * Values are written as bytes and read by the client's own code, so a test gets what a user would
 * get from the wire.
 */
const readAsClient = (message: Message, variable: Variable, write: (buffer: WireBuffer) => void): unknown =>
  message.processColumnData(captureBytes(write, message.connection._protocol.caps), variable)

/**
 * The text written to a large object, kept from the earlier message until the statement that binds
 * the object arrives.
 */
const largeObjects = new WeakMap<object, string>()

const readBinds = (message: Message): SentStatement['binds'] => {
  // Return binds carry nothing to the server, so they are left out.
  const sent = message.statement.bindInfoList.filter(({ isReturnBind }) => !isReturnBind)
  // The binds are read back with the client's reader for columns, so the message has to be in its
  // fetching state.
  message.inFetch = true
  return Object.fromEntries(
    sent.map(({ bindName, bindVar }) => {
      const [value] = bindVar.values
      const write = (buffer: WireBuffer) => message.writeBindParamsColumn(buffer, bindVar, value)
      // Object wraps plain values, even null, in a fresh object that the map can't contain, so
      // they fall through to decoding.
      const text = largeObjects.get(Object(value)) ?? readAsClient(message, bindVar, write)
      return [bindName.toLowerCase(), [bindVar.type.columnTypeName, text]]
    }),
  )
}

const sendColumns = async (message: Message, columns: [string, DbType][]): Promise<void> => {
  const { statement, resultSet } = message
  statement.queryVars = columns.map(([name, dbType]) => ({
    fetchInfo: { name, dbColumnName: name, dbType, nullable: true },
    type: dbType,
    maxSize: 4000,
    values: [],
  }))
  statement.numQueryVars = columns.length
  resultSet.metaData = statement.queryVars.map(({ fetchInfo }) => fetchInfo)
  message.resultSetsToSetup.push(resultSet)
  // The caller looks at requiresDefine after this has finished, so it has to be awaited.
  await message.postProcess()
}

const sendRows = (message: Message, { rows = [], isEndless = false }: ScriptedAnswer): void => {
  const { statement } = message
  message.preProcess()
  // The script lists rows, but the client keeps values by column: [['7', 'HI']] becomes ['7'] for
  // the first variable and ['HI'] for the second.
  statement.queryVars.forEach((variable, column) => {
    variable.values = rows.map((row) =>
      readAsClient(message, variable, (buffer) => writeValue(buffer, variable.type, row[column])),
    )
  })
  statement.bufferRowCount = rows.length
  // True makes the client fetch again, and _processMessage then sends the same rows once more.
  statement.moreRowsToFetch = isEndless
}

const sendCounts = ({ statement }: Message, { affectedRows = 0, rowId }: ScriptedAnswer): void => {
  // A PL/SQL block gets no row count.
  if (!statement.isPlSql) statement.rowCount = affectedRows
  for (const { isReturnBind, bindVar } of statement.bindInfoList) {
    // The value is a list, as RETURNING can give several rows.
    if (isReturnBind) bindVar.values[0] = [rowId]
  }
}

/**
 * Plays the server for the real client: only the client's network and sign-in are replaced. The log lists
 * what the server was asked for, in order.
 */
export const scriptServer = (
  answer: (statement: SentStatement) => ScriptedAnswer | Error | Promise<ScriptedAnswer>,
) => {
  const log: string[] = []
  const statements: SentStatement[] = []
  // Holds an entry while a connection waits for its answer. A break or a cut line resolves the
  // wait through it.
  const interrupts = new Map<Protocol, (error: Error) => void>()
  const answers = new WeakMap<Message, ScriptedAnswer>()
  const endless = new WeakMap<Statement, ScriptedAnswer>()
  /** An interruption that finds nothing to end hits the next call. */
  const waitingBreaks = new Set<Protocol>()

  const execute = async (message: Message, server: Protocol): Promise<void> => {
    // The client asks again when it wants other types than the columns have.
    const earlier = answers.get(message)
    if (earlier) return sendRows(message, earlier)

    const { statement, options } = message
    const sent = { sql: statement.sql, binds: readBinds(message), autoCommit: options.autoCommit ?? false }
    statements.push(sent)
    log.push(sent.sql)
    const interrupted = new Promise<Error>((resolve) => interrupts.set(server, resolve))
    // Whichever comes first counts: the scripted answer, or the error of an interruption. An
    // answer that stays open can thus still be ended.
    const given = await Promise.race([answer(sent), interrupted])
    // From here on a break finds nothing running and is kept for the next call.
    interrupts.delete(server)
    if (given === LINE_CUT) throw given
    if (given instanceof Error) {
      // The number is the first run of digits: "ORA-01400: cannot insert" gives 1400. A message
      // without digits gives 0.
      message.errorInfo = { message: given.message, num: Number(/\d+/.exec(given.message)) }
      return server._raiseException(message)
    }

    // Kept after the errors are dealt with, so a repeated message gets its rows without a second
    // entry in the log.
    answers.set(message, given)
    // The real server tells this with its answer.
    const [, schema] = /^ALTER SESSION SET CURRENT_SCHEMA = (\w+)/.exec(sent.sql) ?? []
    if (schema) message.connection.currentSchema = schema.toUpperCase()
    if (given.hasCompilationErrors) message.warning = errors.getErr(errors.WRN_COMPILATION_CREATE)
    if (given.notice) message.warning = new Error(given.notice)
    if (given.columns) {
      await sendColumns(message, given.columns)
      if (!statement.requiresDefine) sendRows(message, given)
      if (given.isEndless) endless.set(statement, given)
    } else {
      sendCounts(message, given)
      // Without autocommit a transaction is now open, which is what a later commit or rollback
      // ends.
      server.txnInProgress = !sent.autoCommit
    }
  }

  const spies = [
    vi.spyOn(NetworkSession.prototype, 'connect').mockImplementation(async function (this: object, options) {
      const { user, password, connectString } = Object(options)
      log.push(`connect ${user}/${password}@${connectString}`)
      // The least that the client needs to take the session for an open one.
      Object.assign(this, {
        connected: true,
        ntAdapter: { connected: true },
        sAtts: { version: 319, sdu: 8192 },
      })
    }),
    vi.spyOn(NetworkSession.prototype, 'getOption').mockReturnValue(''),
    vi.spyOn(NetworkSession.prototype, 'recvInbandNotif').mockImplementation(function (
      this: Protocol['nsi'],
    ) {
      // The client asks here whether the line still stands: 0 means that it does.
      return this.connected ? 0 : errors.ERR_CONNECTION_CLOSED
    }),
    vi.spyOn(NetworkSession.prototype, 'forceDisconnect').mockImplementation(function (
      this: Protocol['nsi'],
    ) {
      this.connected = false
      // The map may hold other connections, so just the call on this session is cut.
      for (const [server, interrupt] of interrupts) if (server.nsi === this) interrupt(LINE_CUT)
    }),
    vi.spyOn(NetworkSession.prototype, 'disconnect').mockImplementation(function (this: object) {
      Object.assign(this, { connected: false })
    }),
    vi.spyOn(protocol, 'breakMessage').mockImplementation(function (this: Protocol) {
      log.push('break')
      const interrupt = interrupts.get(this)
      if (interrupt) interrupt(new Error(CANCELLED))
      else waitingBreaks.add(this)
    }),
    vi.spyOn(protocol, '_processMessage').mockImplementation(async function (this: Protocol, message) {
      if (!this.nsi.connected) throw LINE_CUT
      // Delete answers whether a break was waiting and removes it, so it hits a single call.
      if (waitingBreaks.delete(this)) throw new Error(CANCELLED)
      // The kind comes from the client's class name: ExecuteMessage becomes "execute".
      const kind = message.constructor.name.replace('Message', '').toLowerCase()
      if (kind === 'execute') return execute(message, this)
      const more = kind === 'fetch' && endless.get(message.statement)
      // The pause gives timers and cancels a turn. With promises alone, endless rows would keep
      // the event loop busy.
      if (more) return setImmediate().then(() => sendRows(message, more))
      if (message.sourceLobImpl && message.data) largeObjects.set(message.sourceLobImpl, message.data)
      // The client normally learns these from the server while it signs in.
      if (kind === 'datatype') Object.assign(this.caps, { dbTzOffset: 0, maxStringSize: 4000 })
      // Other messages count as answered without a trace in the log.
      if (!['commit', 'rollback', 'logoff'].includes(kind)) return
      log.push(kind)
      this.txnInProgress = false
    }),
  ]
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore()
  })
  return { log, statements }
}
