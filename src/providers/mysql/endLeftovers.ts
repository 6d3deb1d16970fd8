import { writePlainStatements } from '@/providers/common/plainStatements'
import type { ServerSession } from './serverSession'
import { streamSql } from './streamSql'

const LOCKS = /(?:^|; )(?:LOCK TABLES?|FLUSH\b[^;]* LOCK)\b/

const writeSetting = (value = 'DEFAULT'): string =>
  /^(?:DEFAULT|-?[\d.]+)$/.test(value) ? value : `'${value}'`

/**
 * Ends what a failed text has left in the session: locks that keep others out, and settings such as foreign keys that
 * aren't checked. Returns whether there was anything.
 */
export const endLeftovers = async (
  session: ServerSession,
  sql: string,
  settingsBefore: ServerSession['settings'],
): Promise<boolean> => {
  const { client, settings, isInTransaction } = session
  const hasLocked = /LOCK/i.test(sql) && LOCKS.test(writePlainStatements(sql, 'mysql'))
  const changed = Object.keys(settings).filter((name) => settings[name] !== settingsBefore[name])
  const ends = [
    // In a transaction, these two would commit it.
    ...(hasLocked && !isInTransaction ? ['UNLOCK TABLES'] : []),
    ...changed
      .filter((name) => name !== 'autocommit' || !isInTransaction)
      .map((name) => `SET SESSION ${name} = ${writeSetting(settingsBefore[name])}`),
  ]
  let hasEnded = false
  for (const end of ends) {
    const onChange = (change: Parameters<ServerSession['learnFrom']>[0]) => {
      session.learnFrom(change)
      hasEnded = true
    }
    // Not everything that the server tells is a setting.
    await streamSql(client, { sql: end }, { onFields: () => () => {}, onChange }).catch(() => {})
  }
  return hasEnded
}
