import type { PreferenceChanges } from '@/shared/app/keptPreferences'
import {
  readAllPreferences,
  readStoredText,
  removeStoredText,
  watchPreferences,
  writeStoredText,
} from './preferences'
import { workbench } from './workbench'

/** Names this storage. It is no preference, and so has no key like one. */
const STORAGE_ID = 'tessarel-storage'
const PAUSE_MS = 500

type Entries = Record<string, string>

const findChanges = (before: Entries, now: Entries): PreferenceChanges => {
  const keys = Object.keys({ ...before, ...now }).filter((key) => before[key] !== now[key])
  return Object.fromEntries(keys.map((key) => [key, now[key] ?? null]))
}

const isEmpty = (changes: PreferenceChanges) => Object.keys(changes).length === 0

const store = (changes: PreferenceChanges): void => {
  for (const [key, text] of Object.entries(changes)) {
    if (text === null) removeStoredText(key)
    else writeStoredText(key, text)
  }
}

/** Sends every change of this storage to the data directory, but not more often than twice a second. */
const followStorage = (storageId: string, kept: Entries): void => {
  let known = kept
  let isResting = false
  const tell = () => {
    const before = known
    known = readAllPreferences()
    const changes = findChanges(before, known)
    if (isEmpty(changes)) return
    // They go with the next change, or at the next start.
    const keepForLater = () => {
      known = before
    }
    workbench.preferences.change(storageId, changes).catch(keepForLater)
  }
  watchPreferences(() => {
    if (isResting) return
    isResting = true
    tell()
    setTimeout(() => {
      isResting = false
      tell()
    }, PAUSE_MS)
  })
  tell()
}

/**
 * Preferences belong to the user, but the page's storage to one browser and one address. So changes made
 * elsewhere are copied into this storage. Returns false if there were any: code that has read the old ones
 * must start anew.
 */
export const sharePreferences = async (): Promise<boolean> => {
  const kept = await workbench.preferences.read()
  const own = readAllPreferences()
  const knownId = readStoredText(STORAGE_ID)
  const storageId = knownId ?? crypto.randomUUID()
  if (kept && storageId === kept.storageId) {
    followStorage(storageId, kept.entries)
    return true
  }
  // A storage that was never shared may hold choices that are nowhere else.
  const wanted = knownId && kept ? kept.entries : { ...own, ...kept?.entries }
  const changes = findChanges(own, wanted)
  store(changes)
  writeStoredText(STORAGE_ID, storageId)
  const isWhole = isEmpty(findChanges(readAllPreferences(), wanted)) && readStoredText(STORAGE_ID) !== null
  // A storage that is full or missing must not replace the user's choices.
  if (!isWhole) return true
  await workbench.preferences.adopt(storageId)
  if (isEmpty(changes)) followStorage(storageId, kept?.entries ?? {})
  return isEmpty(changes)
}
