/*
 * Runs a local server that a real SQL Server client can sign in to, with answers chosen by the
 * test. A connection starts with a greeting, which settles encryption; then its stream, plain or
 * TLS, is served message by message: sign-in, batches, calls and cancels. Requests are recorded
 * before the current script answers them. The script and the records are shared by all
 * connections, and a session number tells their requests apart.
 */
import { once } from 'node:events'
import { createServer, type Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { afterAll } from 'vitest'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'
import { readBatch, readCall, readSignIn, type ServerRequest, type SignIn } from './readRequest'
import { startTls } from './startTls'
import { BATCH, CALL, CANCEL, GREETING, packMessage, RESPONSE, readMessages, SIGN_IN } from './tdsPackets'
import {
  type AnswerPart,
  changeDatabase,
  END,
  END_OF_CANCELLED,
  SIGNED_IN,
  TRANSACTION_BEGUN,
  TRANSACTION_COMMITTED,
  TRANSACTION_ROLLED_BACK,
  writePart,
} from './tdsTokens'

/** The server's answer to a text. An undefined answer counts as an empty one. */
export type Script = (request: ServerRequest) => AnswerPart[] | undefined

interface TdsServerOptions {
  /** The error that refuses every sign-in. */
  refusal?: AnswerPart
  /** Without one there is no encryption. */
  certificate?: string
}

const ENCRYPTED = 1
const NOT_ENCRYPTED = 2
const greet = (encryption: number) => Buffer.from([1, 0, 6, 0, 1, 0xff, encryption])

/**
 * Matched against the request's text, so that the client learns of a transaction without the
 * script's help. 'SET LOCK_TIMEOUT 20000; BEGIN TRANSACTION' matches the first entry. A text that
 * matches several gets their changes in the order of this list.
 */
const TRANSACTION_CHANGES: [RegExp, Buffer][] = [
  [/\bBEGIN TRAN/i, TRANSACTION_BEGUN],
  [/\bCOMMIT\b/i, TRANSACTION_COMMITTED],
  [/\bROLLBACK\b/i, TRANSACTION_ROLLED_BACK],
]

/** Speaks SQL Server's protocol to the real client. The test decides the answers. */
export const startTdsServer = async ({ refusal, certificate }: TdsServerOptions = {}) => {
  const sockets = new Set<Socket>()
  const requests: (ServerRequest & { session: number })[] = []
  const signIns: SignIn[] = []
  const settings: string[] = []
  let script: Script = () => undefined
  let sessions = 0

  const serve = (stream: Duplex, session: number) => {
    const send = (...parts: Buffer[]) => stream.write(packMessage(Buffer.concat(parts)))

    // Settings and the '--' probe are answered before the script is asked and stay out of the
    // recorded requests, so tests see what the provider sent. A reset is recorded as an entry of
    // its own, ahead of the request that follows it.
    const answer = (request: ServerRequest, isReset: boolean) => {
      // The client sends its settings at the start of each session, and after each reset.
      if (request.sql.startsWith('set ansi_nulls')) {
        settings.push(request.sql)
        if (isReset) requests.push({ session, sql: '(reset)', parameters: {} })
        return send(END)
      }
      // The client asks whether the session is still there.
      if (request.sql === '--') return send(END)
      requests.push({ session, ...request })
      const parts = script(request) ?? []
      const changes = TRANSACTION_CHANGES.filter(([text]) => text.test(request.sql)).map(
        ([, change]) => change,
      )
      const [, database] = /^USE (\w+)/.exec(request.sql) ?? []
      if (database) changes.push(changeDatabase(database))
      const content = Buffer.concat([...changes, ...parts.map(writePart)])
      // Without silence, END closes the answer. With it, the parts so far go out in a message not
      // marked as the last, so the client keeps waiting for the rest; if there are none, nothing
      // is written.
      if (!parts.some(({ kind }) => kind === 'silence')) return send(content, END)
      if (content.length) stream.write(packMessage(content, RESPONSE, false))
    }

    return readMessages(stream, (type, content, isReset) => {
      if (type === SIGN_IN) {
        signIns.push(readSignIn(content))
        send(refusal ? writePart(refusal) : SIGNED_IN, END)
      }
      if (type === BATCH) answer(readBatch(content), isReset)
      if (type === CALL) answer(readCall(content), isReset)
      // Two messages: the first completes an answer that silence left open, the second carries the
      // mark that confirms the cancel.
      if (type === CANCEL) {
        send(END)
        send(END_OF_CANCELLED)
      }
    })
  }

  const server = createServer((socket) => {
    const session = ++sessions
    sockets.add(socket)
    // An 'error' event without a listener would be thrown and end the test process, and dropped
    // connections can cause one.
    socket.on('error', () => {})
    const stop = readMessages(socket, (type) => {
      if (type !== GREETING) return
      // The greeting's reader has to leave before the next one attaches, or both would take in the
      // same bytes.
      stop()
      socket.write(packMessage(greet(certificate ? ENCRYPTED : NOT_ENCRYPTED)))
      const stream = certificate ? startTls(socket, certificate) : socket
      stream.on('error', () => {})
      serve(stream, session)
    })
  })
  const port = await listenLocally(server)
  const dropConnections = () => {
    for (const socket of sockets) socket.destroy()
  }
  afterAll(() => {
    dropConnections()
    server.close()
  })

  return {
    host: '127.0.0.1',
    port,
    username: 'tester',
    password: 'secret',
    signIns,
    /** What the client sets in each session by itself. */
    settings,
    /** What arrived, in its order. */
    requests,
    // Empties the array in place, because callers hold the same one. Sign-ins and settings are
    // kept.
    answerWith: (next: Script) => {
      script = next
      requests.length = 0
    },
    dropConnections,
    // Closing the server just refuses new connections; open ones last until their sockets are
    // destroyed.
    stopListening: () => {
      server.close()
      dropConnections()
    },
    // Takes the same port again, so the client's existing settings still lead here.
    listenAgain: async () => {
      server.listen(port, '127.0.0.1')
      await once(server, 'listening')
    },
  }
}
