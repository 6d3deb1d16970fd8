import { once } from 'node:events'
import { createServer } from 'node:net'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'

export const findFreePort = async (): Promise<number> => {
  const server = createServer()
  const port = await listenLocally(server)
  server.close()
  await once(server, 'close')
  return port
}
