/*
 * Opens a signed-in SSH client for a tunnel. The known hosts are read first, because they decide
 * both which key types are asked for first and whether the key that the server shows is accepted.
 * The reason for a refusal is kept aside and takes the place of the client's own error. A failed
 * attempt destroys its client, so the caller gets either a ready one or an error.
 */
import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { Client, type ConnectConfig } from 'ssh2'
import type { SshTunnelInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'
import { findHostKeyRefusal } from './hostKeyRefusal'
import { findKnownKeyTypes, readKnownHosts } from './knownHosts'

const CONNECT_TIMEOUT_MS = 10_000
const KEEPALIVE_MS = 15_000

/** In the order of preference, each with the type of key that it uses. */
const HOST_KEY_ALGORITHMS = [
  { name: 'ssh-ed25519', type: 'ssh-ed25519' },
  { name: 'ecdsa-sha2-nistp256', type: 'ecdsa-sha2-nistp256' },
  { name: 'ecdsa-sha2-nistp384', type: 'ecdsa-sha2-nistp384' },
  { name: 'ecdsa-sha2-nistp521', type: 'ecdsa-sha2-nistp521' },
  { name: 'rsa-sha2-512', type: 'ssh-rsa' },
  { name: 'rsa-sha2-256', type: 'ssh-rsa' },
] as const

/**
 * The sort is stable, so known types move to the front and both groups keep their order of
 * preference. With only ssh-rsa known, the two rsa names come first, then ssh-ed25519 and the
 * ecdsa ones. None is dropped: a server without a known type can still show its key and be refused
 * with an explanation.
 */
const orderHostKeyAlgorithms = (knownTypes: string[]) =>
  HOST_KEY_ALGORITHMS.toSorted(
    (a, b) => Number(knownTypes.includes(b.type)) - Number(knownTypes.includes(a.type)),
  ).map(({ name }) => name)

type SignIn = Pick<ConnectConfig, 'password' | 'privateKey' | 'passphrase' | 'tryKeyboard'>

const readSignIn = async (
  { privateKeyPath = '' }: SshTunnelInput,
  { sshPassword, sshPassphrase }: ConnectionSecrets,
): Promise<SignIn> => {
  // Only a ~ before a slash or backslash means the home folder: "~/key" is expanded, "~ann/key"
  // stays as it is.
  const path = privateKeyPath.trim().replace(/^~(?=[\\/])/, homedir())
  if (!path) return { password: sshPassword, tryKeyboard: true }
  try {
    // If asked for only one secret, people enter the key's passphrase as the password.
    return { privateKey: await readFile(path), passphrase: sshPassphrase || sshPassword }
  } catch (error) {
    throw new Error(`The private key for the SSH server can't be read: ${extractErrorMessage(error)}`)
  }
}

const explainFailure = (error: unknown, { host, port, username }: SshTunnelInput): string => {
  const message = extractErrorMessage(error)
  if (message.startsWith('Cannot parse privateKey: ')) {
    return `The private key for the SSH server can't be used: ${message.slice('Cannot parse privateKey: '.length)}`
  }
  return isRecord(error) && error.level === 'client-authentication'
    ? `The SSH server ${host} refused the sign-in of "${username}". Check the user name and the password or key.`
    : `No connection to the SSH server ${host}:${port}: ${message}`
}

/** Signs in to the tunnel's server, when its key is a known one. */
export const connectSsh = async (tunnel: SshTunnelInput, secrets: ConnectionSecrets): Promise<Client> => {
  const { host, port, username } = tunnel
  // Without a host, the client would connect to this computer.
  if (!host.trim()) throw new Error('The SSH tunnel needs a host.')
  const [knownHosts, signIn] = await Promise.all([readKnownHosts(), readSignIn(tunnel, secrets)])
  const client = new Client()
  // Set by the host verifier and read in the catch below, since the verifier itself can only
  // answer yes or no.
  let refusal: string | undefined
  try {
    await new Promise<void>((resolve, reject) => {
      client.on('ready', resolve)
      // Stays for later: an error without a listener would end the program.
      client.on('error', reject)
      // Without this, a server that hangs up before the sign-in without an error would leave the
      // promise pending. After 'ready' the call has no effect.
      client.on('close', () => reject(new Error('The server closed the connection.')))
      // The server expects as many answers as it sent prompts, so each one gets the password.
      client.on('keyboard-interactive', (_name, _instructions, _language, prompts, answer) =>
        answer(prompts.map(() => secrets.sshPassword ?? '')),
      )
      client.connect({
        host,
        port,
        username,
        ...signIn,
        readyTimeout: CONNECT_TIMEOUT_MS,
        keepaliveInterval: KEEPALIVE_MS,
        algorithms: {
          serverHostKey: orderHostKeyAlgorithms(findKnownKeyTypes(knownHosts, host, port)),
        },
        // Runs during the key exchange, before the sign-in: a refused server never receives the
        // password.
        hostVerifier: (hostKey: Buffer) => {
          refusal = findHostKeyRefusal(knownHosts, tunnel, hostKey)
          return refusal === undefined
        },
      })
    })
    return client
  } catch (error) {
    client.destroy()
    throw new Error(refusal ?? explainFailure(error, tunnel))
  }
}
