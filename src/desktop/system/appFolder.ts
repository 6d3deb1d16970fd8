import { homedir } from 'node:os'
import { posix, win32 } from 'node:path'

/**
 * The folder of everything that the program keeps. `XDG_CONFIG_HOME` counts on every system, so that another
 * value always gives a clean, separate program.
 */
export const findAppFolder = (env: NodeJS.ProcessEnv, platform: NodeJS.Platform): string => {
  const { isAbsolute, join } = platform === 'win32' ? win32 : posix
  const chosen = env.XDG_CONFIG_HOME
  if (chosen && isAbsolute(chosen)) return join(chosen, 'Tessarel')

  if (platform === 'win32') {
    const roaming = env.APPDATA || join(env.USERPROFILE || homedir(), 'AppData', 'Roaming')
    return join(roaming, 'Tessarel')
  }
  const home = env.HOME || homedir()
  return platform === 'darwin'
    ? join(home, 'Library', 'Application Support', 'Tessarel')
    : join(home, '.config', 'Tessarel')
}
