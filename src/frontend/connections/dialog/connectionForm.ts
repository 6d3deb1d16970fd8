/*
 * Builds the values that the connection dialog edits, either blank for a new connection or filled
 * from a saved profile. Both ways start from the same defaults, so a field that neither of them
 * sets still has a value. A new form then goes through the same step as a change of engine in the
 * dialog, while a saved one takes the profile's settings and falls back on the engine for a
 * missing port or sign-in mode. Forms are copied, not changed in place.
 */
import { type EngineOption, engineOf } from '@/frontend/connections/engineOptions'
import type { AuthMode, ConnectionProfile, EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { DataSourceType } from '@/shared/data/dataSourceType'

/** What stands in the dialog's fields, as typed. */
export interface ConnectionForm {
  sourceType: DataSourceType
  name: string
  environment: EnvironmentTag
  host: string
  port: string
  database: string
  authMode: AuthMode
  username: string
  password: string
  /**
   * Typing a new password sets this back to false in the dialog's `change`; the two SSH flags
   * below work the same way.
   */
  clearStoredPassword: boolean
  filePath: string
  encryptTls: boolean
  trustServerCertificate: boolean
  sshEnabled: boolean
  sshHost: string
  sshPort: string
  sshUser: string
  sshSignIn: 'password' | 'key'
  sshPassword: string
  clearStoredSshPassword: boolean
  sshKeyPath: string
  sshPassphrase: string
  clearStoredSshPassphrase: boolean
}

const EMPTY: ConnectionForm = {
  sourceType: 'sqlserver',
  name: '',
  environment: 'local',
  host: 'localhost',
  port: '',
  database: '',
  authMode: 'sql',
  username: '',
  password: '',
  clearStoredPassword: false,
  filePath: '',
  encryptTls: true,
  trustServerCertificate: false,
  sshEnabled: false,
  sshHost: '',
  sshPort: '22',
  sshUser: '',
  sshSignIn: 'password',
  sshPassword: '',
  clearStoredSshPassword: false,
  sshKeyPath: '',
  sshPassphrase: '',
  clearStoredSshPassphrase: false,
}

const defaultAuthMode = ({ category }: EngineOption): AuthMode => (category === 'file' ? 'none' : 'sql')

/** The engine's own port and sign-in take the place of what was there. A saved connection keeps its user. */
export const withEngine = (form: ConnectionForm, type: DataSourceType, isSaved: boolean): ConnectionForm => {
  const engine = engineOf(type)
  const chosen = { ...form, sourceType: type, authMode: defaultAuthMode(engine) }
  // Returns before the port is set, so a file source keeps the old host and port text. Unless
  // saved, it also goes back to 'local'.
  if (engine.category === 'file') return isSaved ? chosen : { ...chosen, environment: 'local' }
  const port = String(engine.defaultPort)
  return isSaved ? { ...chosen, port } : { ...chosen, port, username: engine.defaultUser }
}

/**
 * For 'postgres' this gives the user 'postgres', the mode 'sql' and the environment passed in; for
 * 'csv', the mode 'none' and 'local'.
 */
export const newConnectionForm = (type: DataSourceType, environment: EnvironmentTag): ConnectionForm =>
  withEngine({ ...EMPTY, environment }, type, false)

export const formOfProfile = (profile: ConnectionProfile): ConnectionForm => {
  const engine = engineOf(profile.type)
  const { sshTunnel } = profile
  // With the defaults spread first, the password, SSH password and passphrase begin empty, since
  // no line below copies them from the profile.
  return {
    ...EMPTY,
    sourceType: profile.type,
    name: profile.name,
    environment: profile.environment ?? 'local',
    host: profile.host ?? 'localhost',
    port: String(profile.port ?? (engine.category === 'server' ? engine.defaultPort : '')),
    database: profile.database ?? '',
    authMode: profile.authMode ?? defaultAuthMode(engine),
    username: profile.username ?? '',
    filePath: profile.filePath ?? '',
    encryptTls: profile.encryptTls ?? true,
    trustServerCertificate: profile.trustServerCertificate ?? false,
    sshEnabled: sshTunnel !== undefined,
    sshHost: sshTunnel?.host ?? '',
    sshPort: String(sshTunnel?.port ?? 22),
    sshUser: sshTunnel?.username ?? '',
    sshSignIn: sshTunnel?.privateKeyPath ? 'key' : 'password',
    sshKeyPath: sshTunnel?.privateKeyPath ?? '',
  }
}
