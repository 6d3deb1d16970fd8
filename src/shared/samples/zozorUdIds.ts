/*
 * Holds the fixed ids that tie the sample pack to its three connections, and recognizes the sample
 * by connection id, pack id or database name.
 */
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

export const ZOZORUD_PACK_ID = 'zozorud'

export const ZOZORUD_CONNECTION_ID = 'sample-salesdb-sqlite'
export const ZOZORUD_EXCEL_CONNECTION_ID = 'sample-q4-targets-excel'
export const ZOZORUD_CSV_CONNECTION_ID = 'sample-regions-csv'

/** The sample itself, or a database of its name. */
export const isZozorUdConnection = (
  connection: ConnectionProfile | undefined,
  databaseName: string,
): boolean =>
  connection?.id === ZOZORUD_CONNECTION_ID ||
  connection?.samplePackId === ZOZORUD_PACK_ID ||
  databaseName.trim().toLowerCase() === ZOZORUD_PACK_ID
