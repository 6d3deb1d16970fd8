const PREFIX = 'federation:'

export const makeFederationConnectionId = (sessionId: string): string => PREFIX + sessionId

/** The session behind a connection id; null for any other connection. */
export const extractFederationSessionId = (connectionId: string): string | null =>
  connectionId.startsWith(PREFIX) && connectionId.length > PREFIX.length
    ? connectionId.slice(PREFIX.length)
    : null

export const isFederationConnectionId = (connectionId: string | null | undefined): boolean =>
  extractFederationSessionId(connectionId ?? '') !== null
