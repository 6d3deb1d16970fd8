/*
 * Listens on port 0 so that the system picks a free port, then releases it and returns its number.
 */
import { once } from 'node:events'
import { createServer } from 'node:net'

export const findFreePort = async (): Promise<number> => {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  // Read before closing, because a closed server has no address.
  const address = server.address()
  server.close()
  await once(server, 'close')
  if (typeof address !== 'object' || !address) throw new Error('This machine has no free port.')
  return address.port
}
