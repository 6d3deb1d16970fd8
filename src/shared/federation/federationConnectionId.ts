const FEDERATION_CONNECTION_PREFIX = 'federation:'

export const makeFederationConnectionId = (sessionId: string): string =>
  FEDERATION_CONNECTION_PREFIX + sessionId

/** The session behind a connection id; null for any other connection. */
export const extractFederationSessionId = (connectionId: string): string | null =>
  connectionId.startsWith(FEDERATION_CONNECTION_PREFIX) &&
  connectionId.length > FEDERATION_CONNECTION_PREFIX.length
    ? connectionId.slice(FEDERATION_CONNECTION_PREFIX.length)
    : null

export const isFederationConnectionId = (connectionId: string | null | undefined): boolean =>
  extractFederationSessionId(connectionId ?? '') !== null
