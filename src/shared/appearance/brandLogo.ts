import type { Canceled, Failure } from '@/shared/outcome'

export type BrandLogoMimeType = 'image/png' | 'image/webp' | 'image/svg+xml'

export type BrandLogoPickResult =
  | { ok: true; assetId: string; mimeType: BrandLogoMimeType; dataUrl: string; sizeBytes: number }
  | Canceled
  | Failure

export type BrandLogoDataUrlResult = { ok: true; dataUrl: string; mimeType: BrandLogoMimeType } | Failure
