import type { ConnectionProfile, EnvironmentTag } from '@/shared/connections/connectionProfile'

type PortableField =
  | 'id'
  | 'name'
  | 'type'
  | 'host'
  | 'port'
  | 'database'
  | 'authMode'
  | 'encryptTls'
  | 'trustServerCertificate'
  | 'readOnly'
  | 'isSample'
  | 'createdAt'
  | 'updatedAt'

/** A connection profile without secrets, user names and paths of the machine it comes from. */
export interface PortableConnection extends Pick<ConnectionProfile, PortableField> {
  environment: EnvironmentTag
  sshTunnel?: PortableSshTunnel
  /** File-based types only. */
  fileHint?: PortableFileHint
}

export interface PortableSshTunnel {
  enabled: true
  /** Empty when unknown. */
  host: string
  port: number
}

/** Helps to find the data file again on another machine. */
export interface PortableFileHint {
  originalFileName: string
  /** From the project file's folder, always with forward slashes. */
  relativePathHint?: string
  /** In lower case, without the dot. */
  fileExtension?: string
  fileSizeBytes?: number
}
