import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { uptime } from 'node:os'
import { setTimeout as sleep } from 'node:timers/promises'
import { root } from './program.mjs'

/** Holds the process id of the start whose turn it is. */
const file = `${root}dist/turn`

/** Starts at the same moment install and build one after the other. Returns what ends the turn. */
export const takeTurn = async () => {
  for (let tries = 0; !take(); tries++) {
    if (tries === 20) console.log('Waiting for another start that installs or builds the program…')
    await sleep(50)
  }
  const end = () => rmSync(file, { force: true })
  process.once('exit', end)
  return () => {
    process.off('exit', end)
    end()
  }
}

const take = () => {
  try {
    mkdirSync(`${root}dist`, { recursive: true })
    writeFileSync(file, String(process.pid), { flag: 'wx' })
    return true
  } catch (error) {
    // Where nothing can be written, nothing can be installed or built either.
    if (!hasCode(error, 'EEXIST')) return true
  }
  if (isLeftOver()) rmSync(file, { force: true })
  return false
}

/** A process id is given out again: after a restart of the machine, and at every start of a container. */
const isLeftOver = () => {
  try {
    const holder = Number(readFileSync(file, 'utf8'))
    if (holder === process.pid || Date.now() - statSync(file).mtimeMs > uptime() * 1000) return true
    process.kill(holder, 0)
    return false
  } catch (error) {
    return hasCode(error, 'ESRCH')
  }
}

/** @param {unknown} error @param {string} code */
const hasCode = (error, code) => error instanceof Error && 'code' in error && error.code === code
