import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import type { ConnectionProfile, SshTunnelConfig } from '@/shared/connections/connectionProfile'
import { DEFAULT_PORTS, isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { PortableConnection, PortableSshTunnel } from '@/shared/projects/portableConnection'
import type { ProjectImportMode } from '@/shared/projects/projectImport'
import { trimmed, withoutAbsent } from '@/shared/storedValues'
import { findByEndpoint, foldName } from './conflicts'

/** Where a connection's data is on this machine. */
export interface DataFile {
  filePath: string
  samplePackId?: string
}

export interface ConnectionPlanOptions {
  mode: ProjectImportMode
  now: string
  /** By the connection's id in the file. */
  dataFiles: ReadonlyMap<string, DataFile>
  /** The files among them that the user has located. */
  relinkedFilePaths?: Record<string, string>
}

export interface PlannedConnection {
  importedId: string
  profile: ConnectionProfile
  /** The profile that a merge updates. */
  existing?: ConnectionProfile
  /** False when the stored secrets were given for another server than the profile leads to. */
  keepsSecrets: boolean
}

/** A merge keeps ids, except one like "constructor", because the page uses ids as keys of objects. */
export const targetIdOf = (id: string, mode: ProjectImportMode): string =>
  mode === 'merge' && !(id in Object.prototype) ? id : randomUUID()

/** The first free one of "Sales", "Sales (Imported)", "Sales (Imported 2)" and so on. It is taken from then on. */
const disambiguateName = (name: string, taken: Set<string>): string => {
  const base = name.trim()
  let free = base
  for (let count = 1; taken.has(foldName(free)); count++)
    free = `${base} (Imported${count > 1 ? ` ${count}` : ''})`
  taken.add(foldName(free))
  return free
}

const withoutSignIn = ({ host, port }: PortableSshTunnel): SshTunnelConfig => ({
  enabled: true,
  host,
  port,
  username: '',
  hasStoredPassword: false,
  hasStoredPassphrase: false,
})

const buildFreshImportedConnection = (
  { sshTunnel, ...connection }: PortableConnection,
  { now, dataFiles }: ConnectionPlanOptions,
): ConnectionProfile => {
  const { id, name, type, environment, database, readOnly, isSample } = connection
  const fresh = { hasStoredPassword: false, createdAt: now, updatedAt: now }
  if (!isFileBasedDataSource(type)) {
    return {
      ...connection,
      ...fresh,
      authMode: connection.authMode ?? 'sql',
      sshTunnel: sshTunnel && withoutSignIn(sshTunnel),
    }
  }
  const file = { ...dataFiles.get(id), database }
  return { id, name, type, environment, ...file, authMode: 'none', readOnly, isSample, ...fresh }
}

/** 0: in the clear. 1: encrypted, to whoever answers. 2: to a server that proves who it is. */
const rateTls = ({
  type,
  encryptTls = type === 'sqlserver',
  trustServerCertificate,
}: ConnectionProfile): number => (encryptTls ? (trustServerCertificate ? 1 : 2) : 0)

/** A file may add what protects the data, and take none of it away. */
const keepGuards = (existing: ConnectionProfile, merged: ConnectionProfile): ConnectionProfile => {
  const { environment, readOnly, encryptTls, trustServerCertificate } = existing
  return {
    ...merged,
    ...(environment === 'production' && { environment }),
    ...(readOnly && { readOnly }),
    ...(rateTls(merged) < rateTls(existing) && { encryptTls, trustServerCertificate }),
  }
}

/** What the file leaves out stays as it is here. So does the user's sign-in. */
const mergeProfile = (
  existing: ConnectionProfile,
  connection: PortableConnection,
  { now, dataFiles, relinkedFilePaths = {} }: ConnectionPlanOptions,
): ConnectionProfile => {
  const { environment, database, readOnly, isSample } = connection
  const merged = {
    ...existing,
    ...withoutAbsent({
      name: connection.name.trim(),
      environment,
      database,
      readOnly,
      isSample,
      updatedAt: now,
    }),
  }
  if (isFileBasedDataSource(existing.type)) {
    const isLocated = trimmed(relinkedFilePaths[connection.id]) !== ''
    // A file beside the project is only a guess, so the present one stays.
    const keepsFile = !isLocated && existsSync(existing.filePath ?? '')
    const file = keepsFile ? undefined : dataFiles.get(connection.id)
    return { ...merged, ...file, samplePackId: existing.samplePackId ?? file?.samplePackId, authMode: 'none' }
  }
  const { host, port, encryptTls, trustServerCertificate, sshTunnel } = connection
  const authMode =
    existing.hasStoredPassword && connection.authMode === 'none' ? undefined : connection.authMode
  return {
    ...merged,
    ...withoutAbsent({ host, port, encryptTls, trustServerCertificate, authMode }),
    ...(sshTunnel && { sshTunnel: { ...withoutSignIn(sshTunnel), ...existing.sshTunnel, ...sshTunnel } }),
  }
}

const describeRoute = ({ type, host, port, database, sshTunnel }: ConnectionProfile): string =>
  isFileBasedDataSource(type)
    ? ''
    : JSON.stringify([
        [foldName(host), port ?? DEFAULT_PORTS[type]],
        sshTunnel && [foldName(sshTunnel.host), sshTunnel.port],
        // Oracle's service is part of the connect string, where options such as a proxy may follow it.
        type === 'oracle' && database?.match(/[?(].*/s)?.[0],
      ])

const signedOut = ({ sshTunnel, ...profile }: ConnectionProfile): ConnectionProfile => ({
  ...profile,
  lastConnectedAt: undefined,
  hasStoredPassword: false,
  sshTunnel: sshTunnel && { ...withoutSignIn(sshTunnel), username: sshTunnel.username },
})

export const planConnections = (
  connections: readonly PortableConnection[],
  stored: ConnectionProfile[],
  options: ConnectionPlanOptions,
): PlannedConnection[] => {
  const takenNames = new Set(stored.map(({ name }) => foldName(name)))
  return connections.map((connection) => {
    const importedId = connection.id
    const sameId = stored.find(({ id }) => id === importedId)
    const existing = sameId?.type === connection.type ? sameId : findByEndpoint(connection, stored)
    if (options.mode === 'merge' && existing) {
      const isNameTaken = stored.some(
        ({ id, name }) => id !== existing.id && foldName(name) === foldName(connection.name),
      )
      const renamed = isNameTaken ? { ...connection, name: existing.name } : connection
      const merged = keepGuards(existing, mergeProfile(existing, renamed, options))
      // Anybody can write a file with the id of one of the user's connections, and a host of their own.
      const keepsSecrets = describeRoute(merged) === describeRoute(existing)
      return { importedId, existing, keepsSecrets, profile: keepsSecrets ? merged : signedOut(merged) }
    }
    const id = sameId ? randomUUID() : targetIdOf(importedId, options.mode)
    const name = disambiguateName(connection.name, takenNames)
    return {
      importedId,
      keepsSecrets: false,
      profile: { ...buildFreshImportedConnection(connection, options), id, name },
    }
  })
}
