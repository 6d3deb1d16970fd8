import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import { extractErrorMessage } from '@/shared/errorMessage'

/** Opens a connection for the test alone, and tells how that went and how long it took. */
export const tryConnection = async <Connection extends { close(): unknown }>(
  open: () => Promise<Connection>,
  readVersion: (connection: Connection) => Promise<string>,
): Promise<ConnectionTestResult> => {
  const started = performance.now()
  const measure = () => Math.round(performance.now() - started)
  try {
    const connection = await open()
    try {
      const serverVersion = await readVersion(connection)
      return { ok: true, latencyMs: measure(), serverVersion }
    } finally {
      await connection.close()
    }
  } catch (error) {
    return { ok: false, latencyMs: measure(), error: extractErrorMessage(error) }
  }
}
