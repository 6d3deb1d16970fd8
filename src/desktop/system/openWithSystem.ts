/*
 * Hands addresses, files and folders to the programs of the system. The functions that take a path
 * first make it absolute and check that it exists, then get the command for the platform and start
 * it. Starting succeeds when the program ends with 0 or is still running after two seconds, and
 * otherwise rejects with a sentence for the user.
 */
import { spawn } from 'node:child_process'
import { access } from 'node:fs/promises'
import { resolve } from 'node:path'
import {
  openAddressCommand,
  openPathCommand,
  openPathInCommand,
  type SystemCommand,
  showInFolderCommands,
} from './openCommands'

/** Some systems' opener ends with the program that it has opened, so a running one counts as a success. */
const FAILS_WITHIN_MS = 2000

/**
 * Whichever comes first settles the promise: the timer, a failed start or the exit. A program that
 * fails after three seconds has already counted as a success.
 */
const startProgram = ({ program, args, env }: SystemCommand): Promise<void> => {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      // PowerShell needs a console; what it starts outlives us without this.
      detached: process.platform !== 'win32',
      env: { ...process.env, ...env },
      stdio: 'ignore',
      windowsHide: true,
    })
    // Neither the child nor the timer keeps our own process from ending.
    child.unref()
    const timer = setTimeout(resolve, FAILS_WITHIN_MS).unref()
    child.once('error', (error) => {
      clearTimeout(timer)
      reject(new Error(`${program} can't be started: is it installed?`, { cause: error }))
    })
    child.once('exit', (code, signal) => {
      clearTimeout(timer)
      // After a signal `code` is null, so the message names the signal instead.
      if (code === 0) resolve()
      else reject(new Error(`The system couldn't open this: ${program} ended with ${code ?? signal}.`))
    })
  })
}

export const openExternal = async (url: string): Promise<void> => {
  // `new URL` throws for a text that is no address, before anything is started.
  await startProgram(openAddressCommand(process.platform, new URL(url).href))
}

export const openPath = async (path: string): Promise<void> => {
  await startProgram(openPathCommand(process.platform, await findExisting(path)))
}

export const openPathIn = async (application: string, path: string): Promise<void> => {
  await startProgram(openPathInCommand(application, await findExisting(path)))
}

export const showInFolder = async (path: string): Promise<void> => {
  const commands = showInFolderCommands(process.platform, await findExisting(path))
  let failure: unknown
  for (const command of commands) {
    try {
      // Without `await` a rejection would leave the function past the `catch`, and the next
      // command would never be tried.
      return await startProgram(command)
    } catch (error) {
      failure = error
    }
  }
  // Reached only when every command has failed; the last failure is the one reported.
  throw failure
}

/** The absolute path, which no program can take for an option. */
const findExisting = async (path: string): Promise<string> => {
  const absolute = resolve(path)
  await access(absolute).catch((error) => {
    throw new Error(`"${absolute}" can't be found.`, { cause: error })
  })
  return absolute
}
