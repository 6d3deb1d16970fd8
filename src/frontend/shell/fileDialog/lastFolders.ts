import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'

const read = (): Record<string, unknown> => {
  const kept = readPreference('fileDialog')
  return isRecord(kept) ? kept : {}
}

/** The folder where the dialog with this title was last answered. */
export const lastFolder = (title: string): string | null => {
  const folder = read()[title]
  return typeof folder === 'string' ? folder : null
}

export const rememberFolder = (title: string, folder: string) =>
  writePreference('fileDialog', { ...read(), [title]: folder })
