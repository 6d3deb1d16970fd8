import type { ChildProcess } from 'node:child_process'

/** Waits until the server says so; rejects with all that it printed when it ends before. */
export const waitForOutput = (server: ChildProcess, text: string): Promise<void> =>
  new Promise((resolve, reject) => {
    let output = ''
    server.stderr?.on('data', (data) => {
      output += data
      if (output.includes(text)) resolve()
    })
    server.on('close', () => reject(new Error(`${server.spawnfile} ended. It printed: ${output}`)))
  })
