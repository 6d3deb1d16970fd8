import sql, { type Connection, type config, type IResult, type Request } from 'mssql'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { SingleConnection } from './clientPool'
import { readAnswer, type ServerAnswer } from './readAnswer'

export interface RunningRequest {
  answer: Promise<ServerAnswer>
  /** Tells the server to stop; `answer` rejects when it has. */
  cancel(): void
}

const bindValue = (request: Request, name: string, value: CellValue): void => {
  // The client would take any number without a fraction for an integer.
  const isLarge = typeof value === 'number' && Number.isInteger(value) && !Number.isSafeInteger(value)
  if (isLarge) request.input(name, sql.Float, value)
  else request.input(name, value)
}

/** One session of the server, lent to one run, one edit or one look at the catalog. */
export class ServerSession {
  private readonly parent: SingleConnection
  /** Over when the server has nothing left to do here; never rejects. */
  idle: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly connection: Connection,
    settings: config,
    private readonly giveBack: () => void,
  ) {
    this.parent = new SingleConnection(connection, settings)
  }

  get isLost(): boolean {
    return this.connection.closed
  }

  get isInTransaction(): boolean {
    return this.connection.inTransaction && !this.isLost
  }

  /** Runs a batch, or with parameters one statement text. */
  send(text: string, parameters?: RowValues, onMessage?: (message: string) => void): RunningRequest {
    const request = this.createRequest(parameters)
    request.arrayRowMode = true
    request.on('info', ({ message }: { message?: string }) => {
      if (message) onMessage?.(message)
    })
    const running = parameters ? request.query<object>(text) : request.batch<object>(text)
    this.idle = running.catch(() => {})
    return { answer: running.then(readAnswer), cancel: () => request.cancel() }
  }

  /** For our own queries, whose columns are known: a list of rows for each of them. */
  async read<RowsOfEach extends object[]>(
    text: string,
    parameters?: RowValues,
  ): Promise<IResult<RowsOfEach>['recordsets']> {
    const running = this.createRequest(parameters).query<RowsOfEach>(text)
    this.idle = running.catch(() => {})
    return (await running).recordsets
  }

  private createRequest(parameters: RowValues = {}): Request {
    const request = new sql.Request(this.parent)
    for (const [name, value] of Object.entries(parameters)) bindValue(request, name, value)
    return request
  }

  /** An open transaction ends with the connection. */
  release(): void {
    if (this.isInTransaction) this.connection.close()
    this.giveBack()
  }

  end(): void {
    this.connection.close()
    this.giveBack()
  }
}
