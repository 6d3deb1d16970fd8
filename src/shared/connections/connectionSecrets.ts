export interface ConnectionSecrets {
  password?: string
  sshPassword?: string
  sshPassphrase?: string
}

/** The secrets that the user has given, completed with the stored ones. */
export const completeSecrets = (given: ConnectionSecrets, stored: ConnectionSecrets): ConnectionSecrets => ({
  password: given.password ?? stored.password,
  sshPassword: given.sshPassword ?? stored.sshPassword,
  sshPassphrase: given.sshPassphrase ?? stored.sshPassphrase,
})
