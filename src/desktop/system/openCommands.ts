import { posix, win32 } from 'node:path'
import { pathToFileURL } from 'node:url'

export interface SystemCommand {
  program: string
  args: string[]
  /** Set beside the variables that the program inherits. */
  env: Record<string, string>
}

/** By its whole path: Windows looks for a bare name in the working folder first. */
const POWERSHELL = win32.join(
  process.env.SystemRoot ?? 'C:\\Windows',
  'System32\\WindowsPowerShell\\v1.0\\powershell.exe',
)

/** The command that opens an address in its default program. */
export const openAddressCommand = (platform: NodeJS.Platform, url: string): SystemCommand => {
  if (platform === 'win32') return powerShell('Start-Process -FilePath $env:TESSAREL_TARGET', url)
  return plain(platform === 'darwin' ? 'open' : 'xdg-open', url)
}

/** The command that opens a file or folder, given by its absolute path, in its default program. */
export const openPathCommand = (platform: NodeJS.Platform, path: string): SystemCommand => {
  if (platform === 'win32') return powerShell('Invoke-Item -LiteralPath $env:TESSAREL_TARGET', path)
  return plain(platform === 'darwin' ? 'open' : 'xdg-open', path)
}

/** The command that opens a file, given by its absolute path, in an application of macOS. */
export const openPathInCommand = (application: string, path: string): SystemCommand =>
  plain('open', '-a', application, path)

/** Commands that show a file, given by its absolute path, among its neighbours; each stands in for the one before. */
export const showInFolderCommands = (platform: NodeJS.Platform, path: string): SystemCommand[] => {
  if (platform === 'win32') {
    const script = 'Start-Process -FilePath explorer.exe -ArgumentList $env:TESSAREL_TARGET'
    return [powerShell(script, `/select,"${path}"`)]
  }
  if (platform === 'darwin') return [plain('open', '-R', path)]

  // The command separates the items of a list by commas.
  const address = pathToFileURL(path).href.replaceAll(',', '%2C')
  const askFileManager = plain(
    'dbus-send',
    '--session',
    '--print-reply',
    '--dest=org.freedesktop.FileManager1',
    '/org/freedesktop/FileManager1',
    'org.freedesktop.FileManager1.ShowItems',
    `array:string:${address}`,
    'string:',
  )
  return [askFileManager, plain('xdg-open', posix.dirname(path))]
}

const plain = (program: string, ...args: string[]): SystemCommand => {
  return { program, args, env: {} }
}

/** The target travels in a variable, where no character of it can become part of the command. */
const powerShell = (script: string, target: string): SystemCommand => {
  return {
    program: POWERSHELL,
    args: ['-NoLogo', '-NoProfile', '-NonInteractive', '-Command', script],
    env: { TESSAREL_TARGET: target },
  }
}
