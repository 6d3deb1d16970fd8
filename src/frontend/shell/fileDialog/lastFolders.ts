import { isRecord } from '@/shared/isRecord'

const key = 'vorlund.fileDialog.v1'

const read = (): Record<string, unknown> => {
  try {
    const kept: unknown = JSON.parse(localStorage.getItem(key) ?? '{}')
    return isRecord(kept) ? kept : {}
  } catch {
    return {}
  }
}

/** The folder where the dialog with this title was last answered. */
export const lastFolder = (title: string): string | null => {
  const folder = read()[title]
  return typeof folder === 'string' ? folder : null
}

export const rememberFolder = (title: string, folder: string) =>
  localStorage.setItem(key, JSON.stringify({ ...read(), [title]: folder }))
