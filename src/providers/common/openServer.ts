import { untilAborted } from '@/providers/common/untilAborted'
import { openTunnel, type ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'

/** A saved profile, or one that is being tested. */
export type ServerSource = Omit<ConnectionProfileInput, keyof ConnectionSecrets>

interface ServerClient<Opened> {
  /** As the user knows the engine. */
  label: string
  defaultPort: number
  open(route: ServerRoute): Opened | Promise<Opened>
  close(opened: Opened): Promise<void>
  /** For clients that connect only with their first statement. */
  prove?(opened: Opened): Promise<void>
}

const signIn = async <Opened extends object>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  client: ServerClient<Opened>,
): Promise<Opened & { close(): Promise<void> }> => {
  // No client here can do it, and another sign-in in its place would be a surprise.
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

/** Signs in to the server, through its tunnel if it has one. After a failure, or the signal, nothing is left open. */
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
