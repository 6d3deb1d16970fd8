const MODES = ['shown', 'headless', 'none'] as const

/** "headless" opens the same window without showing it; "none" lets in any browser on the same machine. */
type WindowMode = (typeof MODES)[number]

export const chooseWindowMode = (env: NodeJS.ProcessEnv, platform: NodeJS.Platform): WindowMode => {
  const chosen = MODES.find((mode) => mode === env.TESSAREL_WINDOW)
  if (chosen) return chosen
  const hasDisplay = platform === 'darwin' || platform === 'win32' || env.DISPLAY || env.WAYLAND_DISPLAY
  return hasDisplay ? 'shown' : 'none'
}
