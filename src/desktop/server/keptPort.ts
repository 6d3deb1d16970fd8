import { randomInt } from 'node:crypto'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import type { Server } from 'node:net'
import { join } from 'node:path'
import { prepareDataFolder, replaceDataFile } from '@/desktop/instance/dataFolder'

/** Below the ports that systems hand out by themselves, and free of those that browsers refuse. */
const FIRST_PORT = 20_000
const LAST_PORT = 32_000

/**
 * The page's storage belongs to its address, so one port is kept in the data folder and tried first. While another
 * program holds it, a free one serves for this start.
 */
export const listenOnKeptPort = async (server: Server, dataFolder: string): Promise<number> => {
  const file = join(dataFolder, 'page-port')
  const kept = await readPort(file)
  if (kept !== null) {
    const port = (await listen(server, kept)) ?? (await listen(server, 0))
    if (port !== null) return port
    throw noFreePort()
  }
  await prepareDataFolder(dataFolder)
  for (let attempt = 0; attempt < 20; attempt++) {
    const chosen = randomInt(FIRST_PORT, LAST_PORT + 1)
    await replaceDataFile(file, String(chosen))
    const port = await listen(server, chosen)
    if (port !== null) return port
  }
  throw noFreePort()
}

const readPort = async (file: string): Promise<number | null> => {
  const port = Number(await readFile(file, 'utf8').catch(() => ''))
  return Number.isInteger(port) && port >= FIRST_PORT && port <= LAST_PORT ? port : null
}

/** The port that the server listens on now; null when it can't have this one. 0 stands for any. */
const listen = async (server: Server, port: number): Promise<number | null> => {
  server.listen(port, '127.0.0.1')
  try {
    await once(server, 'listening')
  } catch {
    return null
  }
  const address = server.address()
  return typeof address === 'object' ? (address?.port ?? null) : null
}

const noFreePort = () =>
  new Error('No port is free on 127.0.0.1. Check that a firewall leaves this address open, then start again.')
