import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { prepareDataFolder, replaceDataFile } from '@/desktop/instance/dataFolder'

interface Preferences {
  browser?: { app_window_placement?: Placements }
  [name: string]: unknown
}

interface Placements {
  [name: string]: Placements | number | boolean
}

/** Settings that have no start flag. */
const QUIET = {
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
}

/**
 * Prepares the profile for the next start and tells whether it remembers the window's size and place.
 *
 * The browser notes the place of an app window under the app's name but takes the dots of an IP address
 * for a path, so that it doesn't find its own note again. Here the note gets the name it is looked up by.
 */
export const prepareProfile = async (profileFolder: string, startAddress: string): Promise<boolean> => {
  const file = join(profileFolder, 'Default', 'Preferences')
  const preferences = await readPreferences(file)
  const { hostname, pathname } = new URL(startAddress)
  const appName = `${hostname}_${pathname}`

  const placements = preferences.browser?.app_window_placement ?? {}
  const placement = findByPath(placements, appName.split('.')) ?? placements[appName]

  await prepareDataFolder(dirname(file))
  await replaceDataFile(
    file,
    JSON.stringify({
      ...preferences,
      ...QUIET,
      browser: { ...preferences.browser, app_window_placement: placement ? { [appName]: placement } : {} },
    }),
  )
  return placement !== undefined
}

const readPreferences = async (file: string): Promise<Preferences> => {
  try {
    return JSON.parse(await readFile(file, 'utf8')) ?? {}
  } catch {
    return {}
  }
}

const findByPath = (placements: Placements, path: string[]): Placements | undefined => {
  let found = placements
  for (const name of path) {
    const next = found[name]
    if (typeof next !== 'object') return undefined
    found = next
  }
  return found
}
