const VALID_APP_ICON_VARIANTS = ['default', 'aurelin-gold', 'aurelin-noir'] as const

export type AppIconVariant = (typeof VALID_APP_ICON_VARIANTS)[number]

export const isValidAppIconVariant = (value: unknown): value is AppIconVariant =>
  VALID_APP_ICON_VARIANTS.some((variant) => variant === value)
