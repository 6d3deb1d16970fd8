export interface ConnectionSecrets {
  password?: string
  sshPassword?: string
  sshPassphrase?: string
}
