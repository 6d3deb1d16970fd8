import { type PoolClient, Query, type QueryArrayConfig, type ResultBuilder } from 'pg'

export type StatementResult = ResultBuilder<unknown[]>

const keepNothing = (): void => {}

/** Runs the text as one request and hands over its rows as they come; the results have none. */
export const streamRows = (
  client: PoolClient,
  text: string,
  onRow: (values: unknown[], result: StatementResult) => void,
): Promise<StatementResult[]> =>
  new Promise((resolve, reject) => {
    const config: QueryArrayConfig = { text, rowMode: 'array' }
    const query = new Query<unknown[]>(config, (error, results) => {
      if (error) reject(error)
      // The client gives a list when the text held several statements.
      else resolve([results].flat())
    })
    query.on('row', (values, result) => {
      if (!result) return
      result.addRow = keepNothing
      onRow(values, result)
    })
    client.query(query)
  })
