import { JsonFile } from '@/backend/stores/jsonFile'
import type { KeptPreferences, PreferenceChanges } from '@/shared/app/keptPreferences'
import { isRecord } from '@/shared/isRecord'

const parse = (json: unknown): KeptPreferences | null => {
  if (!isRecord(json) || !isRecord(json.entries)) return null
  const texts = Object.entries(json.entries).flatMap(([key, text]) =>
    typeof text === 'string' ? [[key, text]] : [],
  )
  return {
    storageId: typeof json.storageId === 'string' ? json.storageId : null,
    entries: Object.fromEntries(texts),
  }
}

/** The user's preferences, whatever browser and address the page has them from. */
export class PreferenceStore {
  private readonly file = new JsonFile<KeptPreferences | null>('preferences.json', {
    empty: () => null,
    parse,
  })

  read(): KeptPreferences | null {
    return this.file.read()
  }

  adopt(storageId: string): void {
    this.file.update((kept) => ({ entries: {}, ...kept, storageId }))
  }

  /** A storage that is not the newest one may lack what others have changed, and so from now on do both. */
  change(storageId: string, changes: PreferenceChanges): void {
    this.file.update((kept) => ({
      storageId: kept?.storageId === storageId ? storageId : null,
      entries: Object.fromEntries(
        Object.entries({ ...kept?.entries, ...changes }).flatMap(([key, text]) =>
          text === null ? [] : [[key, text]],
        ),
      ),
    }))
  }
}
