import { APP_BRANDING } from '@/shared/app/branding'

export const preferenceKey = (name: string) => `${APP_BRANDING.storageNamespace}.${name}.v1`

/** What the page keeps for itself between starts. Whoever reads a preference checks what it finds. */
export const readPreference = (name: string): unknown => {
  try {
    return JSON.parse(localStorage.getItem(preferenceKey(name)) ?? 'null')
  } catch {
    return null
  }
}

/** A full or missing storage costs the preference and nothing else. */
export const writePreference = (name: string, value: unknown): void => {
  try {
    localStorage.setItem(preferenceKey(name), JSON.stringify(value))
  } catch {}
}
