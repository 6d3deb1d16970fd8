import type { AuthMode, EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { DataSourceType, FileBasedDataSourceType } from '@/shared/data/dataSourceType'

/** A connection profile without secrets, user names and paths of the machine it comes from. */
export type PortableConnection = PortableFileConnection | PortableServerConnection

interface PortableConnectionBase {
  id: string
  name: string
  environment: EnvironmentTag
  createdAt: string
  updatedAt: string
  database?: string
  readOnly?: boolean
  isSample?: boolean
}

export interface PortableFileConnection extends PortableConnectionBase {
  type: FileBasedDataSourceType
  authMode: 'none'
  fileHint?: PortableFileHint
}

export interface PortableServerConnection extends PortableConnectionBase {
  type: Exclude<DataSourceType, FileBasedDataSourceType>
  host?: string
  port?: number
  authMode?: AuthMode
  encryptTls?: boolean
  trustServerCertificate?: boolean
  sshTunnel?: PortableSshTunnel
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
