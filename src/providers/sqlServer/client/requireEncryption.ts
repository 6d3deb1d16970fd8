import type { Connection } from 'mssql'

/** The client would go on and send the password in the open when the answer says that there is no encryption. */
export const requireEncryption = (connection: Connection): void => {
  const negotiate = connection.performTlsNegotiation.bind(connection)
  connection.performTlsNegotiation = async (answer, signal) => {
    await negotiate(answer, signal)
    if (connection.messageIo.tlsNegotiationComplete) return
    throw new Error(
      'The server offers no encryption. Nothing was sent: check the address, or switch encryption off.',
    )
  }
}
