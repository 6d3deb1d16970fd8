import { access as findFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { join } from 'node:path'
import { Access } from './access'
import { listenOnKeptPort } from './keptPort'
import { Opening } from './opening'
import { answerPage } from './pageAnswers'
import type { PageClient } from './pageClient'
import { PageSockets, type PageSocketsOptions } from './pageSockets'
import type { ServedFile } from './respond'

export interface PageServerOptions extends PageSocketsOptions {
  /** The built front end. */
  pageFolder: string
  /** The address of a development server that has the front end instead. */
  devServer?: string
  dataFolder: string
  /** Answers addresses of its own, such as stored background images; null leaves them to the page. */
  serveFile?(url: URL): Promise<ServedFile | null>
}

export interface PageServer {
  readonly address: string
  /** Lets a browser on the same machine in. */
  readonly entryAddress: string
  /** Lets the window in. It travels apart from the address, since others can read command lines. */
  readonly cookie: { name: string; value: string }
  readonly clients: ReadonlySet<PageClient>
  /** What the window must put into the page's storage. */
  readonly pageKey: string
  /** The window's cookie is set: the window that waits at `/opening` goes on to the page. */
  arm(): void
  close(): Promise<void>
}

export const startPageServer = async (options: PageServerOptions): Promise<PageServer> => {
  const { pageFolder, devServer, dataFolder, serveFile } = options
  await checkPageFolder(pageFolder)
  const server = createServer()
  const port = await listenOnKeptPort(server, dataFolder)
  // A connection that can't be accepted, for want of open files, must not end the program.
  server.on('error', () => {})
  const access = new Access(port)
  const opening = new Opening()
  const sockets = new PageSockets(access, options)
  server.on('request', (request, response) =>
    answerPage({ access, opening, pageFolder, devServer, serveFile }, request, response),
  )
  server.on('upgrade', (request, connection, head) => sockets.accept(request, connection, head))
  return {
    address: `${access.origin}/`,
    entryAddress: `${access.origin}/?key=${access.pageKey}`,
    cookie: access.cookie,
    clients: sockets.clients,
    pageKey: access.pageKey,
    arm: () => opening.arm(),
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve())
        server.closeAllConnections()
        void sockets.close()
      }),
  }
}

const checkPageFolder = async (pageFolder: string): Promise<void> => {
  try {
    await findFile(join(pageFolder, 'index.html'))
  } catch {
    throw new Error(`The page is missing from ${pageFolder}. Run "npm start", which builds it.`)
  }
}
