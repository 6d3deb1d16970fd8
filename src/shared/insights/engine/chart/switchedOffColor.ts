import { mixHex } from '@/shared/appearance/color'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'

/** For a name that a legend has switched off. The muted text's own colour is too much like that of some series. */
export const switchedOffColor = ({
  workspaceBg,
  textMuted,
}: Pick<ThemeTokens, 'workspaceBg' | 'textMuted'>): string => mixHex(workspaceBg, textMuted, 0.75)
