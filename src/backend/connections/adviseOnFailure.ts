/** What the clients of the servers say in their own words, and what a person can do about it. */
const advice: [RegExp, string][] = [
  [
    /\bECONNREFUSED\b|\(sequence\)/,
    'Nothing answers there. Is the server running, and are the host and the port right?',
  ],
  [/\b(ENOTFOUND|EAI_AGAIN)\b/, 'No server has this name. Check its spelling and your network.'],
  [
    /\b(ETIMEDOUT|EHOSTUNREACH|ENETUNREACH)\b|\btimeout\b|timed out/i,
    'The server gives no answer. Check the host and the port, and whether a firewall or a VPN is in the way.',
  ],
  [
    /not support (SSL|secure) connection/,
    'To connect without encryption, switch "Encrypt Connection (TLS)" off.',
  ],
  [
    /self[- ]signed certificate|unable to (verify the first|get (local )?issuer) certificate/,
    'If you trust this server, switch "Trust server certificate" on.',
  ],
]

export const adviseOnFailure = (error: string): string | undefined =>
  advice.find(([pattern]) => pattern.test(error))?.[1]
