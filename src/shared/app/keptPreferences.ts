/** The page's preferences as the data directory keeps them. */
export interface KeptPreferences {
  /** The browser storage that is up to date; null when none is, because two have made changes. */
  storageId: string | null
  /** By their keys in the page's storage. */
  entries: Record<string, string>
}

/** The new texts by key; null for a removed preference. */
export type PreferenceChanges = Record<string, string | null>
