import sql, { type Connection, type config, type IResult, type Request } from 'mssql'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { SingleConnection } from './clientPool'
import { readAnswer, type ServerAnswer } from './readAnswer'

const bindValue = (request: Request, name: string, value: CellValue): void => {
  // The client would take any number without a fraction for an integer.
  const isLarge = typeof value === 'number' && Number.isInteger(value) && !Number.isSafeInteger(value)
  if (isLarge) request.input(name, sql.Float, value)
  else request.input(name, value)
}

/** One session of the server, lent to one run, one edit or one look at the catalog. */
export class ServerSession {
  private readonly parent: SingleConnection
  private request?: Request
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

  /** Runs a batch, or with parameters one text that names them. */
  async send(
    text: string,
    parameters?: RowValues,
    onMessage?: (message: string) => void,
  ): Promise<ServerAnswer> {
    const request = this.createRequest(parameters)
    request.arrayRowMode = true
    request.on('info', ({ message }: { message?: string }) => {
      if (message) onMessage?.(message)
    })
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

  /** What runs fails as soon as the server has stopped it. */
  cancel(): void {
    this.request?.cancel()
  }

  /** An open transaction ends with the connection. */
  release(): void {
    if (this.isInTransaction) this.connection.close()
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
