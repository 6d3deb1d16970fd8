import sql, { type Connection, type config } from 'mssql'

/** The client's types leave out how its transactions borrow a connection. */
export class ClientPool extends sql.ConnectionPool {
  declare acquire: (borrower: object) => Promise<Connection>
  declare release: (connection: Connection) => this
}

type Lend = (error: null, connection: Connection, settings: config) => void

/** Keeps all requests on one connection, as the client's transactions do, without being a transaction. */
export class SingleConnection extends sql.ConnectionPool {
  override readonly connected = true

  constructor(
    private readonly connection: Connection,
    private readonly settings: config,
  ) {
    super(settings)
  }

  acquire(_borrower: object, lend: Lend): void {
    setImmediate(lend, null, this.connection, this.settings)
  }

  release(): void {}
}
