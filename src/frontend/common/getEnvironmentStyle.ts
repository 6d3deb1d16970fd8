import type { Tone } from '@/frontend/ui/tone'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'

interface EnvironmentStyle {
  label: string
  /** For the kit's parts; the colours below are the same for all others. */
  tone: Tone
  bg: string
  fg: string
  dot: string
}

const styleOf = (label: string, tone: 'mint' | 'amber' | 'rose'): EnvironmentStyle => {
  const fg = `var(--status-${tone}-fg)`
  return { label, tone, bg: `var(--status-${tone}-bg)`, fg, dot: fg }
}

/** The more a mistake would cost there, the louder the colour. */
const styles: Record<EnvironmentTag, EnvironmentStyle> = {
  production: styleOf('Production', 'rose'),
  staging: styleOf('Staging', 'amber'),
  local: styleOf('Local', 'mint'),
}

/** How every list, dialog and badge shows where a connection leads. A stored one may have a tag of another version. */
export const getEnvironmentStyle = (environment: EnvironmentTag = 'local'): EnvironmentStyle =>
  styles[environment] ?? styles.local
