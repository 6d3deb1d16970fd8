/*
 * Puts TLS on a connection whose handshake is wrapped in protocol messages. A Duplex stands
 * between the TLS socket and the real one: at first it packs and unpacks messages, and after the
 * agreement it passes raw bytes both ways.
 */
import { execFileSync } from 'node:child_process'
import type { Socket } from 'node:net'
import { Duplex } from 'node:stream'
import { TLSSocket } from 'node:tls'
import { GREETING, packMessage, readMessages } from './tdsPackets'

/** A key and the certificate that nobody but itself vouches for. */
export const createCertificate = (): string =>
  execFileSync(
    'openssl',
    ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-subj', '/CN=localhost', '-keyout', '-', '-out', '-'],
    { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] },
  )

/** Until both sides have agreed, the bytes of TLS travel in the protocol's own messages. */
export const startTls = (socket: Socket, certificate: string): TLSSocket => {
  let isAgreed = false
  let isPacked = true
  let waiting: Buffer[] = []

  const send = () => {
    socket.write(packMessage(Buffer.concat(waiting), GREETING))
    waiting = []
    // The switch waits for this point rather than happening on 'secure', so that handshake bytes
    // already collected still go out packed.
    if (!isAgreed) return
    isPacked = false
    stopReading()
    socket.on('data', (bytes) => inner.push(bytes))
  }
  const inner = new Duplex({
    read() {},
    write(bytes: Buffer, _encoding, done) {
      if (!isPacked) {
        socket.write(bytes)
      } else {
        // Writes made in the same turn are gathered and leave as one message.
        if (!waiting.length) setImmediate(send)
        waiting.push(bytes)
      }
      done()
    },
  })
  const stopReading = readMessages(socket, (_, content) => inner.push(content))
  const secure = new TLSSocket(inner, { isServer: true, key: certificate, cert: certificate })
  secure.once('secure', () => {
    isAgreed = true
  })
  return secure
}
