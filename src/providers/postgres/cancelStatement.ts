import { once } from 'node:events'
import { type ClientBase, type ClientConfig, Connection } from 'pg'
import { answersInTime, ENDING_MS, INSISTING_MS } from '@/providers/common/answersInTime'

// The client's types leave these out.
declare module 'pg' {
  interface Connection {
    connect(port: number, host: string): void
    requestSsl(): void
    cancel(processId: number, secretKey: number): void
  }
  interface ClientBase {
    readonly connection: Connection
    readonly processID: number
    readonly secretKey: number
  }
}

const PATIENCE_MS = 5000
/** Here it takes several trips more. */
const ENCRYPTED_PATIENCE_MS = 10_000

/** Returns whether the server was told. This needs no sign-in, and so no session, of which it may allow no more. */
const stop = async (
  { host = '', port = 0, ssl, stream }: ClientConfig,
  { processID, secretKey }: ClientBase,
): Promise<boolean> => {
  const connection = new Connection({ ssl, stream })
  const hungUp = new Promise<void>((resolve, reject) => {
    const cancel = () => connection.cancel(processID, secretKey)
    connection.on('connect', () => (ssl ? connection.requestSsl() : cancel()))
    connection.on('sslconnect', cancel)
    connection.on('error', reject)
    // The server's only answer.
    connection.on('end', resolve)
  })
  connection.connect(port, host)
  const isTold = await answersInTime(hungUp, ssl ? ENCRYPTED_PATIENCE_MS : PATIENCE_MS)
  connection.stream.destroy()
  return isTold
}

/** Has the server stop what the client's session does. If that can't be reached, the session is lost. */
export const cancelStatement = async (config: ClientConfig, client: ClientBase): Promise<void> => {
  const { connection: line } = client
  // The line may break before anybody asks.
  const ended = once(line, 'readyForQuery').catch(() => {})
  const giveUpAt = performance.now() + ENDING_MS
  while (performance.now() < giveUpAt && (await stop(config, client)))
    if (await answersInTime(ended, INSISTING_MS)) return
  // The statement's own line may have died, while a new one gets through.
  line.stream.destroy()
}
