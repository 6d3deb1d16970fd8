/*
 * Turns JSON of unknown shape into an update manifest. Only an unusable version is an error; other
 * fields that don't fit are dropped or left undefined, so one bad link doesn't cost the user the
 * whole update check.
 */
import { isRecord } from '@/shared/isRecord'

interface UpdateManifest {
  version: string
  releaseDate?: string
  releaseNotes: string[]
  downloads: UpdateDownloads
}

/** Secure addresses only. */
export interface UpdateDownloads {
  macArm64?: string
  macX64?: string
  winX64?: string
  downloadPage?: string
}

const isFilledText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

const readLink = (value: unknown) => {
  const link = typeof value === 'string' ? value.trim() : ''
  return link.startsWith('https://') ? link : undefined
}

export const parseUpdateManifest = (json: unknown): UpdateManifest => {
  if (!isRecord(json) || !isFilledText(json.version)) {
    throw new Error('Update manifest is missing a valid version number.')
  }
  const { version, releaseDate, releaseNotes } = json
  // Without a usable downloads object, all four links are undefined.
  const downloads = isRecord(json.downloads) ? json.downloads : {}
  return {
    version: version.trim(),
    releaseDate: typeof releaseDate === 'string' ? releaseDate : undefined,
    releaseNotes: Array.isArray(releaseNotes) ? releaseNotes.filter(isFilledText) : [],
    downloads: {
      macArm64: readLink(downloads.macArm64),
      macX64: readLink(downloads.macX64),
      winX64: readLink(downloads.winX64),
      downloadPage: readLink(downloads.downloadPage),
    },
  }
}
