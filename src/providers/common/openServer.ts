import { untilAborted } from '@/providers/common/untilAborted'
import { openTunnel, type ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'

/** A saved profile, or one that is being tested. */
export type ServerSource = Omit<ConnectionProfileInput, keyof ConnectionSecrets>

interface ServerClient<Opened> {
  /** The engine's name as the user knows it. */
  label: string
  defaultPort: number
  open(route: ServerRoute): Opened | Promise<Opened>
  close(opened: Opened): Promise<void>
  /** Proves that the server answers, for clients that connect only with their first statement. */
  prove?(opened: Opened): Promise<void>
}

const signIn = async <Opened extends object>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  client: ServerClient<Opened>,
): Promise<Opened & { close(): Promise<void> }> => {
  // No client here can sign in with MFA, and to use another sign-in instead would surprise the user.
  if (source.authMode === 'entra_mfa') {
    throw new Error(
      `${client.label} connections can't sign in with Entra ID (MFA) here. Choose "SQL Auth" in the connection's settings.`,
    )
  }

  const route = await openTunnel(source, secrets, client.defaultPort)
  let opened: Opened | undefined
  const close = async () => {
    if (opened) await client.close(opened).catch(() => {})
    route.close()
  }
  try {
    opened = await client.open(route)
    await client.prove?.(opened)
    return { ...opened, close }
  } catch (error) {
    await close()
    throw error
  }
}

/** Signs in, through the server's tunnel if it has one. After a failure or an abort, nothing is left open. */
export const openServer = async <Opened extends object>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  client: ServerClient<Opened>,
  signal?: AbortSignal,
): Promise<Opened & { close(): Promise<void> }> => {
  const opening = signIn(source, secrets, client)
  try {
    return await untilAborted(opening, signal)
  } catch (error) {
    void opening.then(
      ({ close }) => close(),
      () => {},
    )
    throw error
  }
}
