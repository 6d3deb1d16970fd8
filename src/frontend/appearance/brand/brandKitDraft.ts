/*
 * Turns a stored kit into an editable draft and gives the texts that preview it. Each colour is
 * held twice, as typed and as last understood, so half-typed text never disturbs the colour in
 * use. Typing goes through `retypeColor`, and a save must ask `isColor` first.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import {
  type BrandKitProfile,
  DEFAULT_BRAND_ACCENT_HEX,
  DEFAULT_BRAND_PRIMARY_HEX,
} from '@/shared/appearance/brandKit'
import { normalizeHexColor } from '@/shared/appearance/color'

interface DraftColor {
  /** As typed. */
  text: string
  /** The last text that was a colour, as "#RRGGBB". */
  hex: string
}

/** The kit in the studio's editor. */
export interface BrandKitDraft
  extends Pick<
    BrandKitProfile,
    'name' | 'logoAssetId' | 'showInPresentMode' | 'stampExports' | 'hideTessarelWatermark'
  > {
  /** Absent until the first save. */
  id?: string
  primary: DraftColor
  accent: DraftColor
  footerNote: string
}

/**
 * After "#112233", typing "ab" keeps that hex; "abc" moves it to "#AABBCC".
 */
export const retypeColor = ({ hex }: DraftColor, text: string): DraftColor => ({
  text,
  hex: normalizeHexColor(text) ?? hex,
})

/**
 * Tests the text, because `hex` stays a colour even while the text is none.
 */
export const isColor = ({ text }: DraftColor): boolean => normalizeHexColor(text) !== undefined

const toDraftColor = (hex: string): DraftColor => ({ text: hex, hex })

export const EMPTY_DRAFT: BrandKitDraft = {
  name: '',
  logoAssetId: null,
  primary: toDraftColor(DEFAULT_BRAND_PRIMARY_HEX),
  accent: toDraftColor(DEFAULT_BRAND_ACCENT_HEX),
  footerNote: '',
  showInPresentMode: true,
  stampExports: true,
  hideTessarelWatermark: true,
}

/**
 * The two timestamps are taken out so that `rest` can't carry them into the draft, and from there
 * into a save.
 */
export const draftFromProfile = ({
  primaryHex,
  accentHex,
  footerNote = '',
  createdAt,
  updatedAt,
  ...rest
}: BrandKitProfile): BrandKitDraft => ({
  ...rest,
  primary: toDraftColor(primaryHex),
  accent: toDraftColor(accentHex),
  footerNote,
})

export const getPreviewFooter = ({ name, footerNote, hideTessarelWatermark }: BrandKitDraft): string => {
  // A note of blanks alone counts as no note.
  if (footerNote.trim()) return footerNote.trim()
  if (!hideTessarelWatermark) return `Generated locally with ${APP_BRANDING.productName}`
  return name.trim() ? `${name.trim()} · Confidential` : 'White-label export footer'
}

/** Stands in for a logo. */
export const getInitial = (name: string): string => [...name.trim()][0]?.toUpperCase() ?? 'B'
