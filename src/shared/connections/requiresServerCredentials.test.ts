/*
 * Checks when a profile needs a sign-in, by laying changes over a complete PostgreSQL profile and
 * comparing the answer. The rows cover the server's own credentials, sign-in by the system, files
 * and tunnels.
 */
import { expect, test } from 'vitest'
import type { ConnectionProfile, SshTunnelConfig } from './connectionProfile'
import { requiresServerCredentials } from './requiresServerCredentials'

/**
 * Needs no sign-in as it stands, so a row that expects true owes that to its change.
 */
const signedIn: ConnectionProfile = {
  id: 'a',
  name: 'Sales',
  type: 'postgres',
  username: 'ada',
  hasStoredPassword: true,
  createdAt: '',
  updatedAt: '',
}

const tunnel: SshTunnelConfig = {
  enabled: true,
  host: 'gate',
  port: 22,
  username: 'ada',
  hasStoredPassword: true,
  hasStoredPassphrase: false,
}

test.each<[string, Partial<ConnectionProfile>, boolean]>([
  ['user and password', {}, false],
  ['no password', { hasStoredPassword: false }, true],
  ['a blank user', { username: ' ' }, true],
  ['the system signs in', { authMode: 'os_integrated', username: '', hasStoredPassword: false }, false],
  ['a file needs neither', { type: 'sqlite', username: '', hasStoredPassword: false }, false],
  ['a tunnel with its password', { sshTunnel: tunnel }, false],
  [
    'a tunnel with a key',
    { sshTunnel: { ...tunnel, hasStoredPassword: false, privateKeyPath: '~/.ssh/id' } },
    false,
  ],
  [
    'a tunnel without either, though the system signs in',
    { authMode: 'os_integrated', sshTunnel: { ...tunnel, hasStoredPassword: false } },
    true,
  ],
])('%s', (_, change, expected) => {
  // The spread is shallow: a changed `sshTunnel` replaces the whole tunnel, which is why the rows
  // spread `tunnel` themselves.
  expect(requiresServerCredentials({ ...signedIn, ...change })).toBe(expected)
})
