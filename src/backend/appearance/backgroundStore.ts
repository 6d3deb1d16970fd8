import { createHash, randomUUID } from 'node:crypto'
import { JsonList } from '@/backend/stores/jsonList'
import { newestFirst } from '@/backend/stores/newestFirst'
import {
  ALLOWED_MIME_TYPES,
  BACKGROUND_MAX_RAW_BYTES,
  type BackgroundAsset,
  type BundledBackground,
} from '@/shared/appearance/background'
import { isRecord } from '@/shared/isRecord'
import { oneOf, timeOr, trimmed } from '@/shared/storedValues'
import { AssetFolder, toAssetId, toDataUrl } from './assetFolder'
import { reencodeToJpeg } from './reencodeToJpeg'

export const IMAGE_TOO_LARGE = 'Image exceeds the 15 MB maximum file size limit.'

const DEFAULT_NAME = 'Custom Background'
const MAX_NAME_LENGTH = 80

const BACKGROUND_MAX_STORED_EDGE = 2560
const BACKGROUND_STORED_JPEG_QUALITY = 88

const BACKGROUND_MAX_PORTABLE_DIMENSION = 4096
const BACKGROUND_PORTABLE_TARGET_BYTES = 1024 * 1024
/** Tried in turn, until the image is small enough for a project file. */
const PORTABLE_ENCODINGS = [
  { maxEdge: 1920, quality: 82 },
  { maxEdge: 1920, quality: 72 },
  { maxEdge: 1920, quality: 60 },
  { maxEdge: 1280, quality: 60 },
]

const BASE64_CLEAN_RE = /^[A-Za-z0-9+/]+={0,2}$/

/** The background images that the user brought along: JPEG files of bounded size, each picture once. */
export class BackgroundStore {
  private readonly images = new AssetFolder('backgrounds', ['jpg'])
  private readonly manifest = new JsonList('backgrounds/manifest.json', (entries) =>
    entries.flatMap((entry) => normalizeManifestEntry(entry) ?? []),
  )
  /** A stored image never changes, and the preview of a project asks for it again at every tick. */
  private readonly portableForms = new Map<string, BundledBackground>()

  /** The file of an image, or null for an id that names none. */
  resolveAssetFilePath(id: string): string | null {
    return this.images.find(id)?.path ?? null
  }

  list(): BackgroundAsset[] {
    const present = this.manifest.read().filter(({ id }) => this.images.find(id))
    return newestFirst(present, (asset) => asset.createdAt)
  }

  get(id: string): BackgroundAsset | null {
    return this.images.find(id) && this.manifest.get(id.toLowerCase())
  }

  /** A picture that is here already keeps its id and its name. */
  importFromBuffer(bytes: Buffer, fileName = ''): Promise<BackgroundAsset> {
    const stem = fileName.slice(fileName.lastIndexOf('/') + 1).replace(/\.[a-z0-9]{1,8}$/i, '')
    return this.store(bytes, stem)
  }

  /** Returns whether an entry or a file was deleted. */
  delete(rawId: string): boolean {
    const id = toAssetId(rawId)
    if (!id) return false
    this.portableForms.delete(id)
    const wasListed = this.manifest.remove([id]) > 0
    return this.images.remove(id) || wasListed
  }

  readDataUrl(id: string): string | null {
    const image = this.images.read(id)
    return image && toDataUrl('image/jpeg', image.bytes)
  }

  /** Null for an image that isn't here, or can't be made small enough. */
  async encodeForPortableBundle(id: string): Promise<BundledBackground | null> {
    const asset = this.get(id)
    if (!asset) return null
    const known = this.portableForms.get(asset.id)
    if (known) return known
    const image = this.images.read(id)
    if (!image) return null
    for (const encoding of PORTABLE_ENCODINGS) {
      const { bytes, width, height } = await reencodeToJpeg(image.bytes, encoding)
      if (bytes.length > BACKGROUND_PORTABLE_TARGET_BYTES) continue
      const portable: BundledBackground = {
        id: asset.id,
        name: asset.name,
        mimeType: 'image/jpeg',
        width,
        height,
        sizeBytes: bytes.length,
        sha256: digest(bytes),
        dataBase64: bytes.toString('base64'),
      }
      this.portableForms.set(asset.id, portable)
      return portable
    }
    return null
  }

  /**
   * The image gets an id of this machine, which `expect` is told before it is stored, unless the picture is here
   * already. Of what the record says about it, only the name is believed.
   */
  async importFromPortableBundle(
    bundled: unknown,
    expect?: (id: string) => void,
  ): Promise<{ localId: string; asset: BackgroundAsset }> {
    if (!isRecord(bundled)) throw new Error('Invalid bundled background entry.')
    const { mimeType, dataBase64, name } = bundled
    if (!ALLOWED_MIME_TYPES.some((known) => known === mimeType)) {
      throw new Error(`Unsupported bundled background MIME type: ${String(mimeType)}`)
    }
    if (typeof dataBase64 !== 'string') throw new Error('Bundled background is missing base64 image data.')
    const base64 = dataBase64.replace(/\s+/g, '')
    if (base64.length % 4 !== 0 || !BASE64_CLEAN_RE.test(base64)) {
      throw new Error('Bundled background contains invalid base64 image data.')
    }
    const bytes = Buffer.from(base64, 'base64')
    const asset = await this.store(bytes, trimmed(name) || 'Imported Background', {
      maxSourceDimension: BACKGROUND_MAX_PORTABLE_DIMENSION,
      expect,
    })
    return { localId: asset.id, asset }
  }

  private async store(
    source: Buffer,
    name: string,
    { maxSourceDimension, expect }: { maxSourceDimension?: number; expect?: (id: string) => void } = {},
  ): Promise<BackgroundAsset> {
    if (source.length === 0) throw new Error('Image buffer is empty.')
    if (source.length > BACKGROUND_MAX_RAW_BYTES) throw new Error(IMAGE_TOO_LARGE)
    const { bytes, width, height } = await reencodeToJpeg(source, {
      maxEdge: BACKGROUND_MAX_STORED_EDGE,
      quality: BACKGROUND_STORED_JPEG_QUALITY,
      maxSourceDimension,
    })

    // No wait from here on: two imports at once neither store a picture twice nor lose each other's entry.
    const sha256 = digest(bytes)
    const assets = this.manifest.read()
    const known = assets.find((asset) => asset.sha256 === sha256 && this.images.find(asset.id))
    if (known) return known
    const id = randomUUID()
    expect?.(id)
    const asset: BackgroundAsset = {
      id: this.images.add('jpg', bytes, id),
      name: sanitizeDisplayName(name),
      mimeType: 'image/jpeg',
      ext: 'jpg',
      width,
      height,
      sizeBytes: bytes.length,
      sha256,
      createdAt: new Date().toISOString(),
    }
    this.manifest.write([...assets, asset])
    return asset
  }
}

const digest = (bytes: Buffer): string => createHash('sha256').update(bytes).digest('hex')

const sanitizeDisplayName = (name: string): string =>
  name
    .replace(/[\p{Cc}<>:"/\\|?*\s]+/gu, ' ')
    .trim()
    .slice(0, MAX_NAME_LENGTH) || DEFAULT_NAME

const wholeOr = (value: unknown, fallback: number): number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? Math.trunc(value) : fallback

const normalizeManifestEntry = (entry: unknown): BackgroundAsset | null => {
  if (!isRecord(entry)) return null
  const id = toAssetId(entry.id)
  const { sha256 } = entry
  if (!id || typeof sha256 !== 'string' || !/^[0-9a-f]{64}$/i.test(sha256)) return null
  return {
    id,
    name: trimmed(entry.name).slice(0, MAX_NAME_LENGTH) || DEFAULT_NAME,
    mimeType: oneOf(ALLOWED_MIME_TYPES, entry.mimeType, 'image/jpeg'),
    ext: oneOf(['jpg', 'png', 'webp'] as const, entry.ext, 'jpg'),
    width: wholeOr(entry.width, 1),
    height: wholeOr(entry.height, 1),
    sizeBytes: wholeOr(entry.sizeBytes, 0),
    sha256: sha256.toLowerCase(),
    createdAt: timeOr(entry.createdAt, new Date().toISOString()),
  }
}
