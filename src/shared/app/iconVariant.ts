export const VALID_APP_ICON_VARIANTS = ['default', 'aurelin-gold', 'aurelin-noir'] as const

export type AppIconVariant = (typeof VALID_APP_ICON_VARIANTS)[number]
