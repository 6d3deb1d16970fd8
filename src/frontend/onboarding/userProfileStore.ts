import { create } from 'zustand'
import { readPreferenceText, removePreference, writePreferenceText } from '@/frontend/shell/preferences'
import { normalizeUserDisplayName } from './displayName'

const NAME = 'userDisplayName'
const PROMPT_DISMISSED = 'userNamePromptDismissed'

interface UserProfileState {
  /** How the user wants to be greeted; empty when there is no name. It never leaves the page. */
  displayName: string
  namePromptDismissed: boolean
  /** False when there is a name already and it may not be overwritten. */
  setDisplayName: (rawName: string, options?: { allowOverwrite?: boolean }) => boolean
  dismissNamePrompt: () => void
}

export const useUserProfileStore = create<UserProfileState>((set, get) => ({
  displayName: normalizeUserDisplayName(readPreferenceText(NAME) ?? ''),
  namePromptDismissed: readPreferenceText(PROMPT_DISMISSED) === 'true',

  setDisplayName: (rawName, { allowOverwrite = false } = {}) => {
    if (get().displayName && !allowOverwrite) return false
    const displayName = normalizeUserDisplayName(rawName)
    if (displayName) {
      writePreferenceText(NAME, displayName)
      removePreference(PROMPT_DISMISSED)
      set({ displayName, namePromptDismissed: false })
    } else {
      removePreference(NAME)
      set({ displayName })
    }
    return true
  },

  dismissNamePrompt: () => {
    writePreferenceText(PROMPT_DISMISSED, 'true')
    set({ namePromptDismissed: true })
  },
}))
