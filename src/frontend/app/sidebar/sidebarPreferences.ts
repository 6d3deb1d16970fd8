/*
 * Loads and saves the sidebar's width and whether its connections are unfolded, as text under two
 * preference keys, with widths rounded and clamped both ways.
 */
import { readPreferenceText, writePreferenceText } from '@/frontend/shell/preferences'
import { clamp } from '@/shared/clamp'

export const SIDEBAR_DEFAULT_WIDTH = 248
export const SIDEBAR_MIN_WIDTH = 180
export const SIDEBAR_MAX_WIDTH = 480

const WIDTH = 'sidebarWidth'
const CONNECTIONS = 'connectionsExpanded'

const clampSidebarWidth = (width: number): number =>
  clamp(Math.round(width), SIDEBAR_MIN_WIDTH, SIDEBAR_MAX_WIDTH)

export const loadSidebarWidth = (): number => {
  const stored = readPreferenceText(WIDTH)
  // Number turns blank text into 0, which would clamp to 180, so blank text is made NaN and gets
  // the default of 248.
  const width = stored?.trim() ? Number(stored) : Number.NaN
  return Number.isFinite(width) ? clampSidebarWidth(width) : SIDEBAR_DEFAULT_WIDTH
}

export const saveSidebarWidth = (width: number): void =>
  writePreferenceText(WIDTH, String(clampSidebarWidth(width)))

/**
 * A missing value counts as expanded.
 */
export const loadConnectionsExpanded = (): boolean => readPreferenceText(CONNECTIONS) !== 'false'

export const saveConnectionsExpanded = (expanded: boolean): void =>
  writePreferenceText(CONNECTIONS, String(expanded))
