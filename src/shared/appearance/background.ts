export const BACKGROUND_INTENSITIES = ['subtle', 'balanced', 'vivid'] as const

/** How much of the photo shows through the workspace colour laid over it. */
export type BackgroundIntensity = (typeof BACKGROUND_INTENSITIES)[number]

export const BACKGROUND_TINTS = ['warm-gold', 'cool-slate', 'midnight', 'soft-sage'] as const

export type BackgroundTint = (typeof BACKGROUND_TINTS)[number]

export interface BackgroundStyle {
  intensity: BackgroundIntensity
  blur: boolean
  /** Per cent, 10 to 99; absent: fully opaque. */
  opacity?: number
  tint?: BackgroundTint
}

export type BackgroundImage =
  { kind: 'none' } | { kind: 'preset'; presetId: string } | { kind: 'custom'; customAssetId: string }

/** The background of the home view, an insight or a dashboard. Its style outlives the loss of the image. */
export type BackgroundConfig = BackgroundStyle & BackgroundImage

export const DEFAULT_BACKGROUND_CONFIG: BackgroundConfig = {
  kind: 'none',
  intensity: 'balanced',
  blur: false,
}

/** What a background keeps when its image changes. */
export const getBackgroundStyle = ({ intensity, blur, opacity, tint }: BackgroundStyle): BackgroundStyle => ({
  intensity,
  blur,
  ...(opacity !== undefined && { opacity }),
  ...(tint && { tint }),
})

export const ALLOWED_MIME_TYPES = ['image/jpeg', 'image/png', 'image/webp'] as const

/** The largest file that is taken as an image. */
export const BACKGROUND_MAX_RAW_BYTES = 15 * 1024 * 1024

/** An image of the user's own. */
export interface BackgroundAsset {
  id: string
  name: string
  mimeType: (typeof ALLOWED_MIME_TYPES)[number]
  ext: 'jpg' | 'png' | 'webp'
  width: number
  height: number
  sizeBytes: number
  /** Of the stored image, 64 lower-case hexadecimal digits. */
  sha256: string
  createdAt: string
}

/** An image of the user's own as a project file carries it: smaller, and described as it is there. */
export interface BundledBackground extends Omit<BackgroundAsset, 'ext' | 'createdAt'> {
  dataBase64: string
}
