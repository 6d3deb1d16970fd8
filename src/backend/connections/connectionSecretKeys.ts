/**
 * Names a connection's secrets the way `keyOf` in `ConnectionStore` does, such as
 * `conn:s:password`.
 */
export const connectionPasswordKey = (connectionId: string) => `conn:${connectionId}:password`
export const connectionSshPasswordKey = (connectionId: string) => `conn:${connectionId}:sshPassword`
export const connectionSshPassphraseKey = (connectionId: string) => `conn:${connectionId}:sshPassphrase`
