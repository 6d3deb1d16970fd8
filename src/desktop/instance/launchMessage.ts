import type { Socket } from 'node:net'
import { createInterface } from 'node:readline'
import { APP_BRANDING } from '@/shared/app/branding'

/** What a second launch tells the first instance: one line of JSON, answered by one line. */
export interface Launch {
  argv: string[]
  workingDirectory: string
}

const PATIENCE_MS = 5000

/** The first instance's answer; null when it ended before it gave one. Fails when it hangs. */
export const handOver = (first: Socket, launch: Launch): Promise<string | null> => {
  return new Promise((resolve, reject) => {
    if (first.destroyed) return resolve(null)
    const timer = setTimeout(() => {
      reject(firstInstanceHangs())
      first.destroy()
    }, PATIENCE_MS)
    first.once('data', (line) => {
      resolve(String(line).trim())
      first.end()
    })
    first.on('error', () => first.destroy())
    first.once('close', () => {
      clearTimeout(timer)
      resolve(null)
    })
    first.write(`${JSON.stringify(launch)}\n`)
  })
}

export const receiveLaunch = (connection: Socket, onLaunch: (launch: Launch) => string): void => {
  connection.setTimeout(PATIENCE_MS, () => connection.destroy())
  const lines = createInterface({ input: connection })
  // The reader passes on what breaks its connection, such as a launch that has given up meanwhile.
  lines.on('error', () => connection.destroy())
  lines.once('line', (line) => {
    const launch = parseLaunch(line)
    if (!launch) return connection.destroy()
    connection.end(`${onLaunch(launch)}\n`)
  })
}

export const firstInstanceHangs = (): Error =>
  new Error(
    `${APP_BRANDING.productName} already runs with this data folder but doesn't answer. End that process, then start again.`,
  )

const parseLaunch = (line: string): Launch | null => {
  try {
    const { argv, workingDirectory } = JSON.parse(line)
    const isLaunch =
      Array.isArray(argv) &&
      argv.every((text) => typeof text === 'string') &&
      typeof workingDirectory === 'string'
    return isLaunch ? { argv, workingDirectory } : null
  } catch {
    return null
  }
}
