/** The colours of a new brand kit; they also stand in for what is no colour. */
export const DEFAULT_BRAND_PRIMARY_HEX = '#173F70'
export const DEFAULT_BRAND_ACCENT_HEX = '#F5A623'
