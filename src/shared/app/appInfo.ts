export interface AppInfo {
  /** "darwin" on macOS, "win32" on Windows, otherwise as the system names itself. */
  platform: string
  arch: string
  shellVersion: string
  runtimeVersion: string
  secretEncryptionAvailable: boolean
}
