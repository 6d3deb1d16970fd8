/** The colours of a new brand kit; they also replace invalid colours. */
export const DEFAULT_BRAND_PRIMARY_HEX = '#173F70'
export const DEFAULT_BRAND_ACCENT_HEX = '#F5A623'

export const BRAND_NAME_MAX_LENGTH = 80
export const BRAND_FOOTER_MAX_LENGTH = 160

/** A client's or company's look: its logo, two colours and a footer note, and where they appear. */
export interface BrandKitProfile {
  id: string
  name: string
  logoAssetId: string | null
  /** "#RRGGBB", like `accentHex`. */
  primaryHex: string
  accentHex: string
  footerNote?: string
  showInPresentMode: boolean
  stampExports: boolean
  /** Stamped exports leave out the program's own attribution. */
  hideTessarelWatermark: boolean
  createdAt: string
  updatedAt: string
}

/** What a save receives. A switch left out keeps its value; a logo or footer note left out is removed. */
export type BrandKitProfileInput = Pick<BrandKitProfile, 'name'> &
  Partial<Omit<BrandKitProfile, 'createdAt' | 'updatedAt'>>
