import type { Tone } from '@/frontend/ui/tone'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'

interface EnvironmentStyle {
  label: string
  /** For components of the kit. Everything else uses the same colours from the classes below. */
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

/** The label and colours of an environment. A stored one may be unknown to this version. */
export const getEnvironmentStyle = (environment: EnvironmentTag = 'local'): EnvironmentStyle =>
  styles[environment] ?? styles.local
