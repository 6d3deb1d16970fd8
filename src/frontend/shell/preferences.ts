import { APP_BRANDING } from '@/shared/app/branding'

export const preferenceKey = (name: string) => `${APP_BRANDING.storageNamespace}.${name}.v1`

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
}

/** For the few preferences that are kept as they are, without JSON around them. */
export const readPreferenceText = (name: string): string | null => readStoredText(preferenceKey(name))

export const writePreferenceText = (name: string, text: string): void =>
  writeStoredText(preferenceKey(name), text)

export const removePreference = (name: string): void => {
  try {
    localStorage.removeItem(preferenceKey(name))
  } catch {}
}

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

/** False where the page has no storage, so that nothing found doesn't mean nothing chosen. */
export const canReadPreferences = (): boolean => {
  try {
    localStorage.getItem(APP_BRANDING.storageNamespace)
    return true
  } catch {
    return false
  }
}
