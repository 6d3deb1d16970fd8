import type { Canceled, Failure } from '@/shared/outcome'

/** Shown through `<img>` only: there an SVG can neither run nor load anything. */
export interface BrandLogo {
  mimeType: 'image/png' | 'image/webp' | 'image/svg+xml'
  dataUrl: string
}

export interface ImportedBrandLogo extends BrandLogo {
  assetId: string
  sizeBytes: number
}

export type BrandLogoPickResult = ({ ok: true } & ImportedBrandLogo) | Canceled | Failure

export type BrandLogoDataUrlResult = ({ ok: true } & BrandLogo) | Failure
