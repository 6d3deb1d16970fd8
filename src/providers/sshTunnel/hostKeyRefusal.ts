/*
 * Turns the verdict on a server's host key into the text that explains a refusal, or into
 * undefined for a known key. Each refusal has its own advice and shows the key's type and
 * fingerprint, so that the user can compare them with what the server's people say.
 */
import type { SshTunnelInput } from '@/shared/connections/connectionProfileInput'
import { formatFingerprint, type HostKeyVerdict, judgeHostKey } from './knownHosts'

type SshServer = Pick<SshTunnelInput, 'host' | 'port' | 'username'>

/** The key's type is the first thing in it, after its length. */
const readKeyType = (hostKey: Buffer): string =>
  hostKey.toString('latin1', 4, 4 + hostKey.readUInt32BE(0)).replace(/^ssh-/, '')

const explain = (
  verdict: Exclude<HostKeyVerdict, 'known'>,
  { host, port, username }: SshServer,
  hostKey: Buffer,
): string => {
  // For "ssh-ed25519" the length is 11, so the type is read from bytes 4 to 14 and shown as
  // "ed25519".
  const key = `${readKeyType(hostKey)} key ${formatFingerprint(hostKey)}`
  const portOption = port === 22 ? '' : `-p ${port} `
  // On port 2222 the list names the host as [host]:2222. The quotes keep a shell from taking the
  // brackets for a pattern.
  const knownName = port === 22 ? host : `"[${host}]:${port}"`
  switch (verdict) {
    case 'unknown':
      return (
        `The SSH server ${host} is not known to this computer yet. It showed the ${key}. To accept it, run ` +
        `"ssh ${portOption}${username}@${host}" in a terminal, compare the fingerprint and answer yes; then connect again.`
      )
    case 'changed':
      return (
        `The SSH server ${host} showed another key than the known one: the ${key}. Somebody may be reading the ` +
        'connection, or the server was set up anew. Ask the people who run it. Only if the new key is theirs, ' +
        `remove the old one with: ssh-keygen -R ${knownName}`
      )
    case 'revoked':
      return `The SSH server ${host} showed the ${key}, which your known hosts mark as revoked. Ask the people who run it for a new one.`
  }
}

/** Why the server can't be trusted; undefined if it can. */
export const findHostKeyRefusal = (
  knownHosts: string,
  server: SshServer,
  hostKey: Buffer,
): string | undefined => {
  const verdict = judgeHostKey(knownHosts, server.host, server.port, hostKey)
  return verdict === 'known' ? undefined : explain(verdict, server, hostKey)
}
