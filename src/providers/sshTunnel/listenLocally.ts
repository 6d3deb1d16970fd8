import { once } from 'node:events'
import type { Server } from 'node:net'

/** Listens on a free port for this machine only, and returns the port. */
export const listenLocally = async (server: Server): Promise<number> => {
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  if (typeof address !== 'object' || !address) throw new Error('The server has no port.')
  return address.port
}
