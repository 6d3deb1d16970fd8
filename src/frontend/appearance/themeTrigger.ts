export const THEME_POPOVER_ID = 'theme-popover'

/** For a control that opens the theme popover: a press on it doesn't close the popover first. */
export const themeTrigger = { 'aria-haspopup': 'dialog', 'aria-controls': THEME_POPOVER_ID } as const
