export const APP_ICON_VARIANTS = ['default', 'aurelin-gold', 'aurelin-noir'] as const

export type AppIconVariant = (typeof APP_ICON_VARIANTS)[number]
