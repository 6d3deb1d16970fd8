/*
 * Checks that the filter is trimmed and ignores case, that it reads type, database and host, and
 * in which order the matches come.
 */
import { expect, test } from 'vitest'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { listConnections } from './listConnections'

const profile = (name: string, more: Partial<ConnectionProfile> = {}): ConnectionProfile => ({
  id: name,
  name,
  type: 'postgres',
  hasStoredPassword: false,
  createdAt: '',
  updatedAt: '',
  ...more,
})

const connections = [
  profile('beta'),
  profile('Alpha'),
  profile('older', { type: 'sqlserver', lastConnectedAt: '2024-05-01T00:00:00.000Z' }),
  profile('newer', { type: 'mysql', host: 'pg.example', lastConnectedAt: '2024-06-01T00:00:00.000Z' }),
  profile('active', { type: 'sqlite', database: 'PostOffice' }),
]

// POST finds active through its database and Alpha and beta through the default type postgres,
// while postgresql finds none, as no field contains all of it.
test.each([
  ['', ['active', 'newer', 'older', 'Alpha', 'beta']],
  ['  POST ', ['active', 'Alpha', 'beta']],
  ['postgresql', []],
  ['pg.', ['newer']],
])('"%s" lists %j', (filter, names) => {
  expect(listConnections(connections, 'active', filter).map(({ name }) => name)).toEqual(names)
})
