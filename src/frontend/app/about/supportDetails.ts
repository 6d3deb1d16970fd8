/*
 * Turns platform and theme details into a one-line version summary and into a mail URL with a
 * prefilled subject and body.
 */
import { APP_BRANDING } from '@/shared/app/branding'

export interface SupportDetails {
  platform: string
  paletteId: string
  themeMode: string
  resolvedMode: string
}

const { productName, version, editionLabel, publisher } = APP_BRANDING

export const buildVersionSummary = ({ platform, paletteId, resolvedMode }: SupportDetails): string =>
  `${productName} v${version} (${platform}, ${paletteId} / ${resolvedMode})`

export const buildFeedbackMailtoUrl = ({
  platform,
  paletteId,
  themeMode,
  resolvedMode,
}: SupportDetails): string => {
  const body = [
    // Room for the user's own words.
    '',
    '',
    '--- Support & Device Information ---',
    `App: ${productName} v${version}`,
    `Edition: ${editionLabel}`,
    `Platform: ${platform}`,
    `Theme: ${paletteId} / ${themeMode} (${resolvedMode})`,
  ].join('\n')
  // This encodes a space as a plus and a real plus as %2B, so the replacement below touches only
  // spaces: "a+b c" ends as "a%2Bb%20c".
  const query = new URLSearchParams({ subject: `${productName} Feedback`, body })
  // Mail programs don't read a plus as a space.
  return `mailto:${publisher.feedbackEmail}?${String(query).replaceAll('+', '%20')}`
}
