import { type PoolClient, Query, type QueryArrayConfig, type ResultBuilder } from 'pg'

export type StatementResult = ResultBuilder<unknown[]>

const keepNothing = (): void => {}

interface Text {
  text: string
  /** The server refuses more than one statement. */
  isSingle: boolean
  /** The client gives the session up after that. */
  timeoutMs: number
}

interface RowReceiver {
  onRow(values: unknown[], result: StatementResult): void
  /** A statement has ended; of a text that fails later, nothing else tells. */
  onCommand(command: string): void
}

/** Runs the text as one request and hands over its rows as they come; the results have none. */
export const streamRows = (
  client: PoolClient,
  { text, isSingle, timeoutMs }: Text,
  { onRow, onCommand }: RowReceiver,
): Promise<StatementResult[]> =>
  new Promise((resolve, reject) => {
    // The client's types leave out what is spread here.
    const options = { query_timeout: timeoutMs, ...(isSingle ? { queryMode: 'extended' } : {}) }
    const config: QueryArrayConfig = { text, rowMode: 'array', ...options }
    const tellCommand = ({ text }: { text: string }) => onCommand(text.split(' ', 1)[0] ?? '')
    let stopTelling = () => {}
    const query = new Query<unknown[]>(config, (error, results) => {
      stopTelling()
      if (error) reject(error)
      // The client gives a list when the text held several statements.
      else resolve([results].flat())
    })
    query.on('row', (values, result) => {
      if (!result) return
      result.addRow = keepNothing
      onRow(values, result)
    })
    // Only here the client hands out the connection, which hears of each statement.
    const { submit } = query
    query.submit = (connection) => {
      connection.on('commandComplete', tellCommand)
      stopTelling = () => connection.off('commandComplete', tellCommand)
      return submit.call(query, connection)
    }
    client.query(query)
  })
