/** The page's preferences as the data directory keeps them. */
export interface KeptPreferences {
  /** The one storage that is as new as these or newer; null when two were written to at a time. */
  storageId: string | null
  /** By their keys in the page's storage. */
  entries: Record<string, string>
}

/** Null for one that is gone. */
export type PreferenceChanges = Record<string, string | null>
