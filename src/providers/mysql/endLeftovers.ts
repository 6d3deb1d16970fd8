import type { ResultSetHeader } from 'mysql2'
import { writePlainStatements } from '@/providers/common/plainStatements'
import type { ServerSession } from './serverSession'

/** With something behind them that may have failed. */
const LOCKS = /(?:^|; )(?:LOCK TABLES?|FLUSH\b[^;]* LOCK)\b[^;]*; \S/

const writeSetting = (value = 'DEFAULT'): string =>
  /^(?:DEFAULT|-?[\d.]+)$/.test(value) ? value : `'${value}'`

/**
 * Ends what a failed text has left in the session: locks that keep others out, and settings such as foreign keys that
 * aren't checked. Returns whether there was anything.
 */
export const endLeftovers = async (
  session: ServerSession,
  sql: string,
  before: Pick<ServerSession, 'settings' | 'untoldSettings'>,
): Promise<boolean> => {
  await session.learnSettings()
  const { client, settings, isInTransaction } = session
  // In a transaction, to end the locks or to switch on autocommit would commit it.
  const isLocked = !isInTransaction && /LOCK/i.test(sql) && LOCKS.test(writePlainStatements(sql, 'mysql'))
  const changed = Object.keys(settings).filter(
    (name) =>
      settings[name] !== before.settings[name] &&
      // An earlier text has set those that this one doesn't, though it may read them.
      (!before.untoldSettings.has(name) || new RegExp(`\\b${name}\`?\\s*:?=`, 'i').test(sql)) &&
      (!isInTransaction || name !== 'autocommit'),
  )
  const ends = changed.map((name) => `SET SESSION ${name} = ${writeSetting(before.settings[name])}`)
  if (isLocked) ends.unshift('UNLOCK TABLES')
  const server = client.promise()
  for (const sql of ends) {
    // Not everything that the server tells is a setting.
    const [told] = await server.query<ResultSetHeader>(sql).catch(() => [])
    if (told) session.learnFrom(told)
  }
  return isLocked || changed.some((name) => session.settings[name] !== settings[name])
}
