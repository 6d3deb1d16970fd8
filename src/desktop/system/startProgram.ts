import { spawn } from 'node:child_process'
import type { SystemCommand } from './openCommands'

/** Some systems' opener ends with the program that it has opened, so a running one counts as a success. */
const FAILS_WITHIN_MS = 2000

export const startProgram = ({ program, args, env }: SystemCommand): Promise<void> => {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      // PowerShell needs a console; what it starts outlives us without this.
      detached: process.platform !== 'win32',
      env: { ...process.env, ...env },
      stdio: 'ignore',
      windowsHide: true,
    })
    child.unref()
    const timer = setTimeout(resolve, FAILS_WITHIN_MS).unref()
    child.once('error', (error) => {
      clearTimeout(timer)
      reject(new Error(`${program} can't be started: is it installed?`, { cause: error }))
    })
    child.once('exit', (code, signal) => {
      clearTimeout(timer)
      if (code === 0) resolve()
      else reject(new Error(`The system couldn't open this: ${program} ended with ${code ?? signal}.`))
    })
  })
}
