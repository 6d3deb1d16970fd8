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

/** The user's preferences. The page gets the same ones in every browser and at every address. */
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

  /** A change from an older storage may lack others' changes. Then no storage counts as up to date. */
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
