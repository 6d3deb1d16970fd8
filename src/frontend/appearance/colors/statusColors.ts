import type { ThemeToken, ThemeTokens } from '@/shared/appearance/themeTokens'

type StatusTokens = Pick<ThemeTokens, Extract<ThemeToken, `status${string}`>>

/** The same in every theme but the default one, so that success and failure look alike everywhere. */
export const SHARED_LIGHT_STATUS: Readonly<StatusTokens> = {
  statusMintBg: '#E3F5EC',
  statusMintFg: '#166534',
  statusSkyBg: '#E2EFFB',
  statusSkyFg: '#1F4E79',
  statusAmberBg: '#FEF9C3',
  statusAmberFg: '#A16207',
  statusRoseBg: '#FCE8EC',
  statusRoseFg: '#BE123C',
}

export const SHARED_DARK_STATUS: Readonly<StatusTokens> = {
  statusMintBg: '#132F23',
  statusMintFg: '#6EE7B7',
  statusSkyBg: '#162A42',
  statusSkyFg: '#7DD3FC',
  statusAmberBg: '#352B10',
  statusAmberFg: '#FDE047',
  statusRoseBg: '#3B1622',
  statusRoseFg: '#FDA4AF',
}
