let lastFocused: HTMLElement | null = null

const MENUS = '[role=menubar], [role=menu]'

/** Opening a menu takes the focus, but Cut and Paste mean the field that had it before. */
export const rememberEditTarget = () =>
  document.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement && !target.closest(MENUS)) lastFocused = target
  })

export const focusEditTarget = () => lastFocused?.focus()
