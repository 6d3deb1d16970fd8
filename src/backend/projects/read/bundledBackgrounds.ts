/*
 * Checks the background images embedded in a project document and rebuilds each from the members
 * it knows. The images are read one after another, and each gets only the bytes that the earlier
 * ones left of the common budget. Cheap checks on names and lengths come before decoding. The
 * first refusal ends the reading of the whole map, so no partial result comes out.
 */
import { sniffFormat } from '@/backend/appearance/sniffFormat'
import { findAmong } from '@/backend/projects/format/portableValues'
import {
  PROJECT_MAX_BUNDLED_BACKGROUND_DIMENSION,
  PROJECT_MAX_BUNDLED_BACKGROUND_SINGLE_BYTES,
  PROJECT_MAX_BUNDLED_BACKGROUNDS,
  PROJECT_MAX_BUNDLED_BACKGROUNDS_TOTAL_BYTES,
  unlessEmpty,
} from '@/backend/projects/format/projectDocument'
import { ALLOWED_MIME_TYPES, type BundledBackground } from '@/shared/appearance/background'
import { isRecord } from '@/shared/isRecord'
import { trimmed } from '@/shared/storedValues'
import { asText, refuseUnless } from './refusal'

const BUNDLED_BG_FORBIDDEN_KEYS = ['filepath', 'path', 'localpath', 'abspath', 'fullpath']
/**
 * Base64 takes 4 characters for 3 bytes, and the 4 extra leave room for padding. A limit of 3
 * bytes would give 8 characters, which can hold 6 bytes, so the exact size is checked again after
 * decoding.
 */
const MAX_BASE64_LENGTH = Math.ceil((PROJECT_MAX_BUNDLED_BACKGROUND_SINGLE_BYTES * 4) / 3) + 4
const MAX_NAME_LENGTH = 80

const isDimension = (value: unknown): value is number =>
  typeof value === 'number' &&
  Number.isInteger(value) &&
  value >= 1 &&
  value <= PROJECT_MAX_BUNDLED_BACKGROUND_DIMENSION

/** `room`: the bytes that the images before it have left. */
const readImage = (key: string, entry: unknown, room: number): BundledBackground => {
  const it = `Bundled background "${key}"`
  // A key may also serve as the id, so it must not look like a path: "a/b" and ".." are refused,
  // as is a blank key.
  refuseUnless(
    key.trim() && !/[/\\\0]|\.\./.test(key),
    `Bundled background key "${key}" is invalid.`,
    'SECURITY_VIOLATION',
  )
  refuseUnless(isRecord(entry), `${it} must be an object.`)
  // Names are compared in lower case, so "filePath" is found as well. Only the entry's own top
  // level is searched.
  const pathMember = Object.keys(entry).find((name) => BUNDLED_BG_FORBIDDEN_KEYS.includes(name.toLowerCase()))
  refuseUnless(
    !pathMember,
    `${it} contains forbidden local path field "${pathMember}".`,
    'SECURITY_VIOLATION',
  )
  const declared = trimmed(entry.mimeType).toLowerCase()
  // Comes before the list of allowed types, so that active content is reported as a security
  // violation and not just as unsupported.
  refuseUnless(
    !/svg|html|javascript/.test(declared),
    `${it} has disallowed MIME type "${declared}".`,
    'SECURITY_VIOLATION',
  )
  refuseUnless(
    findAmong(ALLOWED_MIME_TYPES, declared),
    `${it} has unsupported MIME type "${asText(entry.mimeType)}".`,
  )

  refuseUnless(typeof entry.dataBase64 === 'string', `${it} is missing base64 image data.`)
  // Line breaks and spaces within the data are tolerated, and don't count towards its length.
  const dataBase64 = entry.dataBase64.replace(/\s+/g, '')
  const tooLarge = `${it} exceeds the per-image size safety limit.`
  refuseUnless(dataBase64.length <= MAX_BASE64_LENGTH, tooLarge, 'TOO_LARGE')
  // Buffer.from skips characters that aren't base64 without an error, so damaged data has to be
  // found before decoding.
  refuseUnless(
    dataBase64.length % 4 === 0 && /^[A-Za-z0-9+/]+={0,2}$/.test(dataBase64),
    `${it} contains invalid base64 data.`,
  )
  const bytes = Buffer.from(dataBase64, 'base64')
  refuseUnless(bytes.length <= PROJECT_MAX_BUNDLED_BACKGROUND_SINGLE_BYTES, tooLarge, 'TOO_LARGE')
  refuseUnless(
    bytes.length <= room,
    'Bundled background images exceed the 5 MB total project safety budget.',
    'TOO_LARGE',
  )
  // From here on the bytes decide, not the declared type. An HTML page declared as a PNG gets past
  // the checks above and is stopped here.
  const format = sniffFormat(bytes)
  refuseUnless(
    format !== 'svg' && format !== 'html',
    `${it} contains disallowed active SVG/HTML content.`,
    'SECURITY_VIOLATION',
  )
  // The result carries the type found in the bytes, even if the entry declared another allowed
  // one.
  const mimeType = findAmong(ALLOWED_MIME_TYPES, `image/${format}`)
  refuseUnless(mimeType, `${it} failed magic-byte image validation.`)

  const { width, height } = entry
  refuseUnless(
    isDimension(width) && isDimension(height),
    `${it} has invalid dimensions (must be 1..${PROJECT_MAX_BUNDLED_BACKGROUND_DIMENSION}px).`,
  )
  const sha256 = trimmed(entry.sha256).toLowerCase()
  refuseUnless(/^[0-9a-f]{64}$/.test(sha256), `${it} is missing a valid sha256 digest.`)
  // Each run of slashes becomes one space, so "a/b" turns into "a b". A name with nothing left
  // gets the default.
  const name =
    trimmed(entry.name)
      .replace(/[/\\]+/g, ' ')
      .slice(0, MAX_NAME_LENGTH) || 'Custom Background'
  return {
    id: trimmed(entry.id) || key,
    name,
    mimeType,
    width,
    height,
    sizeBytes: bytes.length,
    sha256,
    dataBase64,
  }
}

export const validateBundledBackgrounds = (
  raw: unknown = {},
): Record<string, BundledBackground> | undefined => {
  refuseUnless(isRecord(raw), 'Project bundledBackgrounds must be an object map.')
  const entries = Object.entries(raw)
  // Counted before any image is decoded.
  refuseUnless(
    entries.length <= PROJECT_MAX_BUNDLED_BACKGROUNDS,
    `Project contains more than ${PROJECT_MAX_BUNDLED_BACKGROUNDS} bundled background images.`,
  )
  const images = new Map<string, BundledBackground>()
  let room = PROJECT_MAX_BUNDLED_BACKGROUNDS_TOTAL_BYTES
  for (const [key, entry] of entries) {
    const image = readImage(key, entry, room)
    images.set(key, image)
    // Decoded bytes count, not base64 characters. With 5 MB in all, images of 2 MB and 1 MB leave
    // 2 MB for the third.
    room -= image.sizeBytes
  }
  // Object.fromEntries makes an own member even of the key "__proto__", where a plain assignment
  // would set the prototype.
  return unlessEmpty(Object.fromEntries(images))
}
