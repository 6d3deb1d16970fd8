import { APP_BRANDING } from '@/shared/app/branding'

const NAMESPACE = `${APP_BRANDING.storageNamespace}.`

const preferenceKey = (name: string) => `${NAMESPACE}${name}.v1`

let onChange = () => {}

/** The listener hears of each change that this page makes. */
export const watchPreferences = (listener: () => void): void => {
  onChange = listener
}

/** By their keys. */
export const readAllPreferences = (): Record<string, string> =>
  Object.fromEntries(Object.entries(localStorage).filter(([key]) => key.startsWith(NAMESPACE)))

export const readStoredText = (key: string): string | null => {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** A full or missing storage costs the text and nothing else. */
export const writeStoredText = (key: string, text: string): void => {
  try {
    localStorage.setItem(key, text)
  } catch {}
  onChange()
}

export const removeStoredText = (key: string): void => {
  try {
    localStorage.removeItem(key)
  } catch {}
  onChange()
}

/** For the few preferences that are kept as they are, without JSON around them. */
export const readPreferenceText = (name: string): string | null => readStoredText(preferenceKey(name))

export const writePreferenceText = (name: string, text: string): void =>
  writeStoredText(preferenceKey(name), text)

export const removePreference = (name: string): void => removeStoredText(preferenceKey(name))

/** What the page keeps for itself between starts. Whoever reads a preference checks what it finds. */
export const readPreference = (name: string): unknown => {
  try {
    return JSON.parse(readPreferenceText(name) ?? 'null')
  } catch {
    return null
  }
}

export const writePreference = (name: string, value: unknown): void =>
  writePreferenceText(name, JSON.stringify(value))

/** False when the page has no storage. A missing preference may then have been chosen all the same. */
export const canReadPreferences = (): boolean => {
  try {
    localStorage.getItem(APP_BRANDING.storageNamespace)
    return true
  } catch {
    return false
  }
}
