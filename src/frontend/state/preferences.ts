import { APP_BRANDING } from '@/shared/app/branding'

export const preferenceKey = (name: string) => `${APP_BRANDING.storageNamespace}.${name}.v1`

/** For the few preferences that are kept as they are, without JSON around them. */
export const readPreferenceText = (name: string): string | null => {
  try {
    return localStorage.getItem(preferenceKey(name))
  } catch {
    return null
  }
}

/** A full or missing storage costs the preference and nothing else. */
export const writePreferenceText = (name: string, text: string): void => {
  try {
    localStorage.setItem(preferenceKey(name), text)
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
