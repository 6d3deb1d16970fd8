import type { ChildProcess } from 'node:child_process'

/** Waits until the server prints the text. If the server ends before, rejects with all that it printed. */
export const waitForOutput = (server: ChildProcess, text: string): Promise<void> =>
  new Promise((resolve, reject) => {
    let output = ''
    server.stderr?.on('data', (data) => {
      output += data
      if (output.includes(text)) resolve()
    })
    server.on('close', () => reject(new Error(`${server.spawnfile} ended. It printed: ${output}`)))
  })
