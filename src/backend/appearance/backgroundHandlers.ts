/*
 * Answers the background requests by passing them to the store. Images come in by two ways, a file
 * picked on this machine or base64 text sent by the caller; both are checked for size before their
 * bytes are loaded or decoded, and both end in the store's importFromBuffer. Import errors become
 * results with ok false, so the caller gets a message instead of a rejection.
 */
import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { BACKGROUND_MAX_RAW_BYTES, type BackgroundAsset } from '@/shared/appearance/background'
import type { BackgroundUploadResult } from '@/shared/appearance/backgroundRequests'
import { normalizeRegionCode } from '@/shared/appearance/normalizeRegionCode'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'
import { trimmed } from '@/shared/storedValues'
import { type BackgroundStore, IMAGE_TOO_LARGE } from './backgroundStore'

/** With room for the head of a data URL and for line breaks. */
const MAX_BASE64_INPUT_CHARS = Math.ceil((BACKGROUND_MAX_RAW_BYTES * 4) / 3) + 1024

export const registerBackgroundHandlers = (
  requests: RequestTable,
  desktop: Pick<Desktop, 'pickFile'>,
  store: BackgroundStore,
): void =>
  requests.handle('backgrounds', {
    getRuntimeContext: () => ({ regionCode: normalizeRegionCode(getSystemCountry()) }),
    listCustom: () => store.list(),
    pickAndImport: async () => {
      const path = await desktop.pickFile({
        title: 'Choose Background Image',
        filters: [{ name: 'Images (*.jpg, *.png, *.webp)', extensions: ['jpg', 'jpeg', 'png', 'webp'] }],
      })
      return path ? toResult(importFile(store, path)) : { ok: false, canceled: true }
    },
    importFromBuffer: (input) => toResult(importUpload(store, input)),
    deleteCustom: (id) => ({ ok: store.delete(id) }),
    readDataUrl: (id) => {
      const dataUrl = store.readDataUrl(id)
      return dataUrl ? { ok: true, dataUrl } : { ok: false, error: 'Custom background image not found.' }
    },
  })

/** Undefined for a locale that names a language only. */
const getSystemCountry = (): string | undefined =>
  new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale).region

/**
 * Relies on both import functions being async: what they throw, even in their first line, arrives
 * here as a rejection.
 */
const toResult = (imported: Promise<BackgroundAsset>): Promise<BackgroundUploadResult> =>
  imported.then(
    (asset) => ({ ok: true, asset }),
    (error) => ({ ok: false, error: extractErrorMessage(error) }),
  )

const importFile = async (store: BackgroundStore, path: string): Promise<BackgroundAsset> => {
  const file = await stat(path)
  if (!file.isFile()) throw new Error('Selected path is not a regular file.')
  // The size comes from stat, so a file that is too large is never read into memory.
  if (file.size > BACKGROUND_MAX_RAW_BYTES) throw new Error(IMAGE_TOO_LARGE)
  return store.importFromBuffer(await readFile(path), basename(path))
}

const importUpload = async (store: BackgroundStore, input: unknown): Promise<BackgroundAsset> => {
  if (!isRecord(input) || typeof input.base64 !== 'string') throw new Error('Invalid image upload payload.')
  // Measured before the replacements below, which would copy the whole text.
  if (input.base64.length > MAX_BASE64_INPUT_CHARS) throw new Error(IMAGE_TOO_LARGE)
  // The head goes first because its pattern holds only at the very start of the text; then line
  // breaks and spaces go.
  const base64 = input.base64.replace(/^data:[^;]+;base64,/i, '').replace(/\s+/g, '')
  if (!base64) throw new Error('Image payload is empty.')
  // Buffer.from skips characters that aren't base64 instead of throwing, so damaged text shows up
  // only when the store decodes the image.
  return store.importFromBuffer(Buffer.from(base64, 'base64'), trimmed(input.name))
}
