export type BrandLogoMimeType = 'image/png' | 'image/webp' | 'image/svg+xml'

export type BrandLogoPickResult =
  | { ok: true; assetId: string; mimeType: BrandLogoMimeType; dataUrl: string; sizeBytes: number }
  | { ok: false; canceled: true }
  | { ok: false; error: string }

export type BrandLogoDataUrlResult =
  { ok: true; dataUrl: string; mimeType: BrandLogoMimeType } | { ok: false; error: string }
