/*
 * Checks how `buildInput` turns a form and the saved connection into what a test or a save
 * receives. A case starts from a new form or from the form of the `production` profile, changes
 * some fields and compares the result. The saved state matters as much as the form, since it
 * supplies the id, the kept settings and the meaning of a blank secret.
 */
import { describe, expect, test } from 'vitest'
import type { ConnectionProfile, SshTunnelConfig } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { buildInput, type SavedConnection } from './buildInput'
import { type ConnectionForm, formOfProfile, newConnectionForm, withEngine } from './connectionForm'

/**
 * The key path makes the form begin with the key sign-in, on which the passphrase case below
 * relies.
 */
const tunnel: SshTunnelConfig = {
  enabled: true,
  host: 'gate',
  port: 2222,
  username: 'ada',
  privateKeyPath: '~/.ssh/id',
  hasStoredPassword: true,
  hasStoredPassphrase: false,
}

/**
 * Port 6432, `readOnly` and `samplePackId` differ from the fallbacks 5432, false and undefined, so
 * a value lost on the way is noticed.
 */
const production: ConnectionProfile = {
  id: 'p1',
  name: 'Warehouse',
  type: 'postgres',
  environment: 'production',
  host: 'db.acme.example',
  port: 6432,
  database: 'sales',
  authMode: 'os_integrated',
  username: 'ada',
  hasStoredPassword: true,
  encryptTls: true,
  trustServerCertificate: false,
  sshTunnel: tunnel,
  readOnly: true,
  samplePackId: 'retail',
  createdAt: '',
  updatedAt: '',
}

const edited: SavedConnection = { kind: 'edited', profile: production }
const unsaved: SavedConnection = { kind: 'none' }

test('a file is saved as what it is, whichever form it was chosen in', () => {
  const form = newConnectionForm('excel', 'local')
  const typeOf = (filePath: string) => buildInput({ ...form, filePath }, unsaved)
  // `inferFileType` gets the path with its trailing blank and upper-case extension and must cope
  // with both; the name is trimmed separately.
  expect(typeOf('/data/Sales.CSV ')).toMatchObject({ type: 'csv', name: 'Sales.CSV' })
  expect(typeOf('/data/old.mdb')).toMatchObject({ type: 'access', readOnly: true })
  // No type is inferred from this extension, so the form's own 'excel' stands.
  expect(typeOf('/data/book.other')).toMatchObject({ type: 'excel' })
})

test('an untouched new connection takes the defaults of its engine', () => {
  // `toEqual` ignores undefined properties, so the absent `samplePackId` needs no entry.
  expect(buildInput(newConnectionForm('sqlserver', 'staging'), unsaved)).toEqual({
    name: 'localhost',
    type: 'sqlserver',
    environment: 'staging',
    host: 'localhost',
    port: 1433,
    database: '',
    authMode: 'sql',
    username: 'sa',
    password: '',
    encryptTls: true,
    trustServerCertificate: false,
    readOnly: false,
  })
  // `buildInput` copies the environment from the form, so it is `newConnectionForm` that turns
  // 'production' into 'local' here.
  expect(buildInput(newConnectionForm('sqlite', 'production'), unsaved)).toEqual({
    name: 'SQLite Source',
    type: 'sqlite',
    environment: 'local',
    filePath: '',
    authMode: 'none',
    readOnly: false,
  })
})

test('an edited connection keeps what the form has no field for', () => {
  const input = buildInput(formOfProfile(production), edited)
  // The two flags are taken out because the input does not carry them and `toMatchObject` would
  // demand them.
  const { hasStoredPassword, hasStoredPassphrase, ...sentTunnel } = tunnel
  expect(input).toMatchObject({
    id: 'p1',
    port: 6432,
    authMode: 'os_integrated',
    readOnly: true,
    samplePackId: 'retail',
    sshTunnel: sentTunnel,
  })
  // `password` is blank and not cleared, so `secretOf` gives undefined. `sshPassword` is missing
  // because the key sign-in does not send it.
  expect(input.password).toBeUndefined()
  expect(input.sshPassword).toBeUndefined()
})

test('another engine drops the protections of the old one, and its port', () => {
  // The saved type 'postgres' no longer equals 'mysql', so `protectionsOf` keeps nothing, while
  // the id still comes from the saved profile.
  const input = buildInput(withEngine(formOfProfile(production), 'mysql', true), edited)
  expect(input).toMatchObject({ id: 'p1', port: 3306, authMode: 'sql', username: 'ada', readOnly: false })
  expect(input.samplePackId).toBeUndefined()
})

describe('what is typed', () => {
  // Each row gives a title, the fields laid over the form, the saved state and the expected part.
  // In the first, 'abc' becomes NaN and falls back to 5432.
  test.each<[string, Partial<ConnectionForm>, SavedConnection, Partial<ConnectionProfileInput>]>([
    ['no port', { port: 'abc', sshEnabled: true, sshPort: '' }, unsaved, { port: 5432 }],
    ['a database names the connection', { database: ' sales ' }, unsaved, { name: 'sales' }],
    ['a new password', { password: 'new' }, edited, { password: 'new' }],
    ['the saved password cleared', { clearStoredPassword: true }, edited, { password: '' }],
    [
      'a password in place of the SSH key, the saved one cleared',
      { sshSignIn: 'password', clearStoredSshPassword: true },
      edited,
      { sshPassword: '', sshTunnel: { enabled: true, host: 'gate', port: 2222, username: 'ada' } },
    ],
    [
      'an SSH key with its passphrase',
      { sshKeyPath: ' ~/.ssh/new ', sshPassphrase: 'open' },
      edited,
      {
        sshPassphrase: 'open',
        sshTunnel: {
          enabled: true,
          host: 'gate',
          port: 2222,
          username: 'ada',
          privateKeyPath: '~/.ssh/new',
        },
      },
    ],
    ['the second try of a new connection', {}, { kind: 'firstSave', id: 'p2' }, { id: 'p2', password: '' }],
    [
      'a file',
      { sourceType: 'access', filePath: 'C:\\data\\Stock.accdb' },
      unsaved,
      { name: 'Stock.accdb', readOnly: true },
    ],
  ])('%s', (_, fields, saved, expected) => {
    // Compares by identity: only rows that pass the `edited` constant start from the profile. The
    // 'firstSave' row starts from a new form.
    const form = saved === edited ? formOfProfile(production) : newConnectionForm('postgres', 'local')
    expect(buildInput({ ...form, ...fields }, saved)).toMatchObject(expected)
  })
})
