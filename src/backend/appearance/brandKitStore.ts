/*
 * Keeps brand kits in a JSON list and their logos as separate files, tied together by logoAssetId.
 * A logo is imported first and gets an id; a later save puts that id into a kit. Saving or
 * deleting a kit then removes logo files that no kit names any more. Input and stored entries both
 * pass through readContent, so the same limits and defaults hold for what is written and what is
 * read back.
 */
import { randomUUID } from 'node:crypto'
import { readFileSync, statSync } from 'node:fs'
import { JsonList } from '@/backend/stores/jsonList'
import { newestFirst } from '@/backend/stores/newestFirst'
import {
  BRAND_FOOTER_MAX_LENGTH,
  BRAND_NAME_MAX_LENGTH,
  type BrandKitProfile,
  type BrandKitProfileInput,
  DEFAULT_BRAND_ACCENT_HEX,
  DEFAULT_BRAND_PRIMARY_HEX,
} from '@/shared/appearance/brandKit'
import type { BrandLogo, ImportedBrandLogo } from '@/shared/appearance/brandLogo'
import { normalizeHexColor } from '@/shared/appearance/color'
import { isRecord } from '@/shared/isRecord'
import { booleanOr, timeOr, trimmed } from '@/shared/storedValues'
import { AssetFolder, toAssetId, toDataUrl } from './assetFolder'
import { checkLogoPicture, checkLogoSize, validateAndPrepareBrandLogo } from './prepareBrandLogo'

const EXT_TO_MIME = { png: 'image/png', webp: 'image/webp', svg: 'image/svg+xml' } as const

/** The brand kits in one file, and each logo in a file of its own for as long as a kit wears it. */
export class BrandKitStore {
  private readonly logos = new AssetFolder('brand-kit/logos', ['png', 'webp', 'svg'])
  private readonly profiles = new JsonList('brand-kit/profiles.json', (entries) =>
    entries.flatMap((entry) => normalizeStoredProfile(entry) ?? []),
  )
  /** Logos that a kit may use which isn't saved yet. */
  private readonly importedLogos = new Set<string>()

  listProfiles(): BrandKitProfile[] {
    return newestFirst(this.profiles.read(), (profile) => profile.updatedAt)
  }

  /** An id that names no kit is not used: the new kit gets its own. */
  saveProfile(input: BrandKitProfileInput): BrandKitProfile {
    if (!isRecord(input)) throw new Error('Brand profile input is required.')
    const stored = this.profiles.get(trimmed(input.id))
    // Apart from the switches, nothing is carried over from the stored kit: without a logo id in
    // the input the kit loses its logo, and without a valid colour it gets the default.
    const content = readContent(input, stored)
    if (!content.name) throw new Error('Brand kit name is required.')
    const id = stored?.id ?? randomUUID()
    const now = new Date().toISOString()
    const saved = this.profiles.put(id, () => ({
      id,
      ...content,
      createdAt: stored?.createdAt ?? now,
      updatedAt: now,
    }))
    // Runs after the new content is stored, so a logo that the kit keeps still counts as worn. The
    // check for a former logo matters too, because a call without candidates would sweep the whole
    // folder.
    if (stored?.logoAssetId) this.cleanupOrphanLogos([stored.logoAssetId])
    return saved
  }

  deleteProfile(id: string): boolean {
    const target = this.profiles.get(trimmed(id))
    if (!target) return false
    // The kit has to go before the cleanup, which would otherwise still find its logo in use.
    this.profiles.remove([target.id])
    this.cleanupOrphanLogos(target.logoAssetId ? [target.logoAssetId] : undefined)
    return true
  }

  /** The logo belongs to no kit until a save names it. */
  importLogoFromBuffer(source: Buffer): ImportedBrandLogo {
    const { bytes, ext } = validateAndPrepareBrandLogo(source)
    // What is stored is the prepared bytes, not the source, and their type decides the extension.
    const assetId = this.logos.add(ext, bytes)
    this.importedLogos.add(assetId)
    return { assetId, ...toLogo(bytes, ext), sizeBytes: bytes.length }
  }

  async importLogoFromPath(path: string): Promise<ImportedBrandLogo> {
    const file = statSync(path)
    if (!file.isFile()) throw new Error('Selected logo path is not a regular file.')
    // Checked before the file is read, so that a huge one isn't loaded.
    checkLogoSize(file.size)
    const source = readFileSync(path)
    await checkLogoPicture(source)
    return this.importLogoFromBuffer(source)
  }

  readLogoDataUrl(assetId: string): BrandLogo | null {
    const logo = this.logos.read(assetId)
    return logo && toLogo(logo.bytes, logo.ext)
  }

  /** Without candidates, removes all unused logos that earlier runs left behind. */
  private cleanupOrphanLogos(candidates?: string[]): void {
    // Two kits can share a logo: when one of them is deleted, the other keeps the file from being
    // removed.
    const worn = new Set(this.profiles.read().map((profile) => profile.logoAssetId))
    // Logos imported through this store are left out of a sweep, since a kit that is still being
    // edited may name them in its first save.
    const ids = candidates ?? this.logos.listIds().filter((id) => !this.importedLogos.has(id))
    for (const id of ids) if (!worn.has(id)) this.logos.remove(id)
  }
}

const toLogo = (bytes: Buffer, ext: keyof typeof EXT_TO_MIME): BrandLogo => ({
  mimeType: EXT_TO_MIME[ext],
  dataUrl: toDataUrl(EXT_TO_MIME[ext], bytes),
})

/** A switch that `raw` doesn't set stays as it is in `stored`, or is on. */
const readContent = (raw: Record<string, unknown>, stored?: BrandKitProfile | null) => {
  // An empty note spreads to nothing below, so the kit then has no footerNote at all.
  const footerNote = trimmed(raw.footerNote).slice(0, BRAND_FOOTER_MAX_LENGTH)
  return {
    name: trimmed(raw.name).slice(0, BRAND_NAME_MAX_LENGTH),
    logoAssetId: toAssetId(raw.logoAssetId),
    primaryHex: normalizeHexColor(raw.primaryHex) ?? DEFAULT_BRAND_PRIMARY_HEX,
    accentHex: normalizeHexColor(raw.accentHex) ?? DEFAULT_BRAND_ACCENT_HEX,
    ...(footerNote && { footerNote }),
    showInPresentMode: booleanOr(raw.showInPresentMode, stored?.showInPresentMode ?? true),
    stampExports: booleanOr(raw.stampExports, stored?.stampExports ?? true),
    hideTessarelWatermark: booleanOr(raw.hideTessarelWatermark, stored?.hideTessarelWatermark ?? true),
  }
}

const normalizeStoredProfile = (entry: unknown): BrandKitProfile | null => {
  if (!isRecord(entry)) return null
  const id = trimmed(entry.id)
  const content = readContent(entry)
  // An entry without an id or a name is skipped, and the rest of the list still loads.
  if (!id || !content.name) return null
  const now = new Date().toISOString()
  return { id, ...content, createdAt: timeOr(entry.createdAt, now), updatedAt: timeOr(entry.updatedAt, now) }
}
