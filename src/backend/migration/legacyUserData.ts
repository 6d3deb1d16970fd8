/** Where earlier products kept the user's data, the first ones first served. */
export const LEGACY_APP_DIRS = [
  'Kelmora',
  'kelmora',
  'Ombrith',
  'ombrith',
  'Fenwyx',
  'fenwyx',
  'Vorlund',
  'vorlund',
  'brackwell',
  'Brackwell',
]

export const MIGRATABLE_FILES = [
  'connections.json',
  'secrets.json',
  'saved-queries.json',
  'saved-insights.json',
  'ai-config.json',
]

export const MIGRATABLE_SUBDIRS = ['worksheets']
