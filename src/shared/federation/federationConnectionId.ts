const FEDERATION_CONNECTION_PREFIX = 'federation:'

/** Names a sandbox. No saved connection has such an id. */
export type FederationConnectionId = `${typeof FEDERATION_CONNECTION_PREFIX}${string}`

export const makeFederationConnectionId = (sessionId: string): FederationConnectionId =>
  `${FEDERATION_CONNECTION_PREFIX}${sessionId}`

/** The session behind a connection id; null for any other connection. */
export const extractFederationSessionId = (connectionId: string): string | null =>
  connectionId.startsWith(FEDERATION_CONNECTION_PREFIX) &&
  connectionId.length > FEDERATION_CONNECTION_PREFIX.length
    ? connectionId.slice(FEDERATION_CONNECTION_PREFIX.length)
    : null

export const isFederationConnectionId = (
  connectionId: string | null | undefined,
): connectionId is FederationConnectionId => extractFederationSessionId(connectionId ?? '') !== null

/** Whether an error says no more than that the sandbox has to be opened again. */
export const isSandboxClosed = (
  connectionId: string | null | undefined,
  error: string,
): connectionId is FederationConnectionId =>
  isFederationConnectionId(connectionId) && /closed or does not exist/i.test(error)

/** Undefined for any other connection. */
export const federationIdOf = (
  connectionId: string | null | undefined,
): FederationConnectionId | undefined => (isFederationConnectionId(connectionId) ? connectionId : undefined)
