export interface ConnectionSecrets {
  password?: string
  sshPassword?: string
  sshPassphrase?: string
}

/** What the user has given, and what is stored in place of the rest. */
export const completeSecrets = (given: ConnectionSecrets, stored: ConnectionSecrets): ConnectionSecrets => ({
  password: given.password ?? stored.password,
  sshPassword: given.sshPassword ?? stored.sshPassword,
  sshPassphrase: given.sshPassphrase ?? stored.sshPassphrase,
})
