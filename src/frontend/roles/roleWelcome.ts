import { preferenceKey, writePreference } from '@/frontend/shell/preferences'
import { WORKSPACE_ROLE_STORAGE_KEY } from './storedRole'

const NAME = 'roleWelcomeSeen'

const ROLE_WELCOME_SEEN_STORAGE_KEY = preferenceKey(NAME)

/** Whoever chose a role or changed a switch before needs no welcome. */
export const shouldOpenRoleWelcomeOnStartup = (): boolean => {
  try {
    return [ROLE_WELCOME_SEEN_STORAGE_KEY, WORKSPACE_ROLE_STORAGE_KEY].every(
      (key) => !localStorage.getItem(key),
    )
  } catch {
    return false
  }
}

export const markRoleWelcomeSeen = (): void => writePreference(NAME, true)
