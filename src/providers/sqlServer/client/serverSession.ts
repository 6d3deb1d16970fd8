import sql, { type Connection, type config, type IColumnMetadata, type IResult, type Request } from 'mssql'
import { answersInTime } from '@/providers/common/answersInTime'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { sameName } from '@/shared/sql/sameName'
import { SingleConnection } from './clientPool'
import {
  createValueReader,
  readAnswer,
  readColumns,
  type ServerAnswer,
  type ServerColumn,
} from './readAnswer'

// The client's types leave this out.
declare module 'mssql' {
  interface Request {
    readonly overrides: { requestTimeout?: number }
  }
}

const bindValue = (request: Request, name: string, value: CellValue): void => {
  // The client would take any number without a fraction for an integer.
  const isLarge = typeof value === 'number' && Number.isInteger(value) && !Number.isSafeInteger(value)
  if (isLarge) request.input(name, sql.Float, value)
  else request.input(name, value)
}

/** Receives the results of a batch as they come. */
export interface BatchReceiver {
  /** For a statement with rows. Returns the function that takes each row, and reads it only if needed. */
  onColumns(columns: ServerColumn[]): (readValues: () => unknown[]) => void
  /** Called when a statement without rows reports how many it changed. */
  onChange(): void
  onMessage(message: string): void
}

/** One session of the server, lent to one run, one edit or one look at the catalog. */
export class ServerSession {
  private readonly parent: SingleConnection
  private request?: Request
  /** Resolves when the server has nothing left to do in this session; never rejects. */
  idle: Promise<unknown> = Promise.resolve()

  /** The database that the user went to, if it isn't the connection's own. */
  private otherDatabase?: string
  private readonly followDatabase: (name: string) => void

  constructor(
    private readonly connection: Connection,
    settings: config,
    private readonly giveBack: () => void,
  ) {
    this.parent = new SingleConnection(connection, settings)
    this.followDatabase = (name) => {
      this.otherDatabase = sameName(settings.database, name) ? undefined : name
    }
    connection.on('databaseChange', this.followDatabase)
  }

  get place(): string | undefined {
    return this.otherDatabase && `the database ${this.otherDatabase}`
  }

  get isLost(): boolean {
    return this.connection.closed
  }

  /** Asks with a comment, which leaves @@ROWCOUNT as it is. A session that doesn't answer is lost. */
  async isAlive(): Promise<boolean> {
    if (!this.isLost && !(await answersInTime(this.send('--')))) this.connection.close()
    return !this.isLost
  }

  /** True also for a lost session, whose transaction is lost with it. */
  get isInTransaction(): boolean {
    return this.connection.inTransaction
  }

  /** Returns the counts of changed rows that the server reported. */
  async runBatch(batch: string, { onColumns, onChange, onMessage }: BatchReceiver): Promise<number[]> {
    const request = this.createRequest()
    // The run itself ends what takes too long.
    request.overrides.requestTimeout = 0
    request.stream = true
    request.arrayRowMode = true
    const errors: Error[] = []
    let hasColumns = false
    let onRow = (_row: object): void => {}
    request.on('error', (error: Error) => errors.push(error))
    request.on('info', ({ message }: { message?: string }) => {
      if (message) onMessage(message)
    })
    request.on('recordset', (metadata: IColumnMetadata) => {
      hasColumns = true
      const columns = readColumns(metadata)
      const readValues = createValueReader(columns)
      const addRow = onColumns(columns)
      onRow = (row) => addRow(() => readValues(row))
    })
    request.on('row', (row: object) => onRow(row))
    request.on('rowsaffected', () => {
      if (!hasColumns) onChange()
      hasColumns = false
    })
    const { rowsAffected } = await this.await(request.batch(batch))
    const error = errors.pop()
    if (error) throw Object.assign(error, { precedingErrors: errors })
    return rowsAffected
  }

  /** Runs one statement or, with parameters, a text that names them. It may take as long as it needs. */
  async send(text: string, parameters?: RowValues): Promise<ServerAnswer> {
    const request = this.createRequest(parameters)
    request.overrides.requestTimeout = 0
    request.arrayRowMode = true
    return readAnswer(
      await this.await(parameters ? request.query<object>(text) : request.batch<object>(text)),
    )
  }

  /** For our own queries, whose columns are known: the rows of each of them. */
  async read<RowOfEach extends object[]>(
    text: string,
    parameters?: RowValues,
  ): Promise<IResult<RowOfEach>['recordsets']> {
    const { recordsets } = await this.await(this.createRequest(parameters).query<RowOfEach>(text))
    return recordsets
  }

  /** The running statement fails as soon as the server has stopped it. */
  cancel(): void {
    this.request?.cancel()
  }

  /** An open transaction ends with the connection. */
  release(): void {
    this.connection.off('databaseChange', this.followDatabase)
    if (this.isInTransaction && !this.isLost) this.connection.close()
    this.giveBack()
  }

  private createRequest(parameters: RowValues = {}): Request {
    const request = new sql.Request(this.parent)
    for (const [name, value] of Object.entries(parameters)) bindValue(request, name, value)
    this.request = request
    return request
  }

  private await<T>(answer: Promise<T>): Promise<T> {
    this.idle = answer.catch(() => {})
    return answer
  }
}
