import oracledb, {
  type BindParameters,
  type Connection,
  type ConnectionAttributes,
  type ExecuteOptions,
  type Metadata,
} from 'oracledb'
import { answersInTime, ENDING_MS } from '@/providers/common/answersInTime'
import { sameName } from '@/shared/sql/sameName'
import { findReader } from './columnReaders'
import { installExactDates } from './exactDates'

installExactDates()

// The client's types leave this out.
declare module 'oracledb' {
  interface Connection {
    readonly _impl?: { nscon: { forceDisconnect(): void } }
  }
}

export type SignIn = Pick<ConnectionAttributes, 'user' | 'password' | 'connectString'>

export interface ServerAnswer {
  /** Empty for a statement that returns no rows. */
  columns: ServerColumn[]
  rows: unknown[][]
  affectedRows?: number
  /** The new row's address, if the statement asks for it. */
  rowId?: string
}

/** The outcome of one of the user's statements. */
interface RunOutcome {
  affectedRows?: number
  warning?: string
  /** The server has stored a program with errors. */
  isBroken: boolean
}

/** For a statement with rows. Returns the function that takes them one by one. */
type OnColumns = (columns: ServerColumn[]) => (values: unknown[]) => void

export interface ServerColumn {
  name: string
  dataType?: string
  nullable: boolean
}

interface StatementOptions {
  binds?: Exclude<BindParameters, unknown[]>
  /** The parameter that receives the address of the new row. */
  rowIdBind?: string
}

const BROKEN_PROGRAM = 'NJS-700'

const ROWS_PER_TRIP = 1000

const READING: ExecuteOptions = {
  dbObjectAsPojo: true,
  fetchArraySize: ROWS_PER_TRIP,
  fetchTypeHandler: findReader,
  // The table may have other columns by the time its statement comes again.
  keepInStmtCache: false,
  prefetchRows: ROWS_PER_TRIP,
}

/** In some tables the address of a row holds its whole key. */
const ROW_ID = { dir: oracledb.BIND_OUT, type: oracledb.STRING, maxSize: 4000 }

const readColumns = (metadata: Metadata<unknown[]>[] = []): ServerColumn[] =>
  metadata.map(({ name, dbColumnName, dbTypeName, nullable }) => ({
    name: dbColumnName ?? name,
    dataType: dbTypeName,
    nullable: nullable ?? true,
  }))

/** One session of the server. A statement waits for those that were sent before. */
export class ServerSession {
  /** The server commits each of the user's statements at once. */
  readonly isInTransaction = false
  private wasInterrupted = false
  /** Resolves when the last statement has ended; never rejects. */
  private idle: Promise<unknown> = Promise.resolve()

  /** Where names are looked for at first. */
  private readonly firstSchema: string

  constructor(
    private readonly connection: Connection,
    user = '',
  ) {
    this.firstSchema = connection.currentSchema || user
  }

  /** The server tells with its answers that the user has gone to another schema. */
  get place(): string | undefined {
    const { currentSchema } = this.connection
    return currentSchema && !sameName(currentSchema, this.firstSchema)
      ? `the schema ${currentSchema}`
      : undefined
  }

  get isLost(): boolean {
    return !this.connection.isHealthy()
  }

  /** Ends what waits for the server, which else would take as long as the network needs to notice a dead line. */
  private cutLine(): void {
    this.connection._impl?.nscon.forceDisconnect()
  }

  static async open(signIn: SignIn, timeoutSeconds: number): Promise<ServerSession> {
    return new ServerSession(await oracledb.getConnection({ ...signIn, connectTimeout: timeoutSeconds }))
  }

  /** Runs a statement for the user and commits its changes, or one for the program's own reads. */
  run(...given: Parameters<ServerSession['runToEnd']>): Promise<RunOutcome> {
    return this.await(this.runToEnd(...given))
  }

  private await<T>(answer: Promise<T>): Promise<T> {
    this.idle = answer.catch(() => {})
    return answer
  }

  private async runToEnd(
    sql: string,
    onColumns: OnColumns,
    hasEnough: () => boolean,
    isReader: boolean,
  ): Promise<RunOutcome> {
    const options = { ...READING, autoCommit: !isReader, resultSet: true }
    const { resultSet, rowsAffected, warning } = await this.connection.execute<unknown[]>(sql, {}, options)
    if (resultSet) {
      try {
        const onRow = onColumns(readColumns(resultSet.metaData))
        let rows: unknown[][]
        do {
          rows = await resultSet.getRows(ROWS_PER_TRIP)
          rows.forEach(onRow)
        } while (rows.length && !hasEnough())
      } finally {
        await resultSet.close().catch(() => {})
      }
    }
    return {
      affectedRows: rowsAffected,
      warning: warning?.message,
      isBroken: warning?.code === BROKEN_PROGRAM,
    }
  }

  /** One statement of a transaction. */
  async execute(sql: string, { binds, rowIdBind }: StatementOptions = {}): Promise<ServerAnswer> {
    const allBinds = { ...binds, ...(rowIdBind ? { [rowIdBind]: ROW_ID } : {}) }
    const { metaData, rows, rowsAffected, outBinds } = await this.await(
      this.connection.execute<unknown[]>(sql, allBinds, READING),
    )
    const [rowId] = Object.values(outBinds ?? {}).flat()
    return {
      columns: readColumns(metaData),
      rows: rows ?? [],
      affectedRows: rowsAffected,
      rowId: typeof rowId === 'string' ? rowId : undefined,
    }
  }

  /** For our own queries, whose columns are known. */
  async read<Row>(sql: string, binds: BindParameters = {}): Promise<Row[]> {
    const options = { ...READING, outFormat: oracledb.OUT_FORMAT_OBJECT }
    return (await this.connection.execute<Row>(sql, binds, options)).rows ?? []
  }

  commit(): Promise<void> {
    return this.connection.commit()
  }

  rollback(): Promise<void> {
    return this.connection.rollback()
  }

  /** A session that doesn't answer is lost. */
  async isAlive(): Promise<boolean> {
    const ping = () => answersInTime(this.connection.ping())
    // An interruption that came too late ends the next call instead.
    if (this.wasInterrupted) await ping()
    this.wasInterrupted = false
    if (!(await ping())) this.cutLine()
    return !this.isLost
  }

  /** Stops the running statement, which then fails. */
  async interrupt(): Promise<void> {
    this.wasInterrupted = true
    await this.connection.break().catch(() => {})
    if (!(await answersInTime(this.idle, ENDING_MS))) this.cutLine()
  }

  /** Undoes what isn't committed. A session of a pool goes back to it. */
  async close(): Promise<void> {
    // Else a late interruption could hit whoever has the session next.
    if (this.wasInterrupted) await this.isAlive()
    await this.connection.close().catch(() => {})
  }
}
