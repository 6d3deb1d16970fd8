import type { AppWindow, Desktop } from '@/desktop/desktop'

export interface TestWindow extends AppWindow {
  isOpen: boolean
  isReady: boolean
}

export interface TestDesktop extends Desktop {
  window: TestWindow | null
  openWindow(): Promise<TestWindow>
  /** What was asked of the system and the window, in order. */
  readonly calls: unknown[][]
  /** What the user will choose in the next file dialogs; without one they are cancelled. */
  readonly choices: (string | null)[]
}

/** A desktop without a screen, a browser or a keychain. It notes what is asked of it. */
export const createTestDesktop = (): TestDesktop => {
  const calls: unknown[][] = []
  const choices: (string | null)[] = []
  const note =
    (name: string) =>
    async (...args: unknown[]) => {
      calls.push([name, ...args])
    }

  const createWindow = (): TestWindow => {
    const window: TestWindow = {
      isOpen: true,
      isReady: true,
      isFullScreen: false,
      send: note('send'),
      focus: note('focus'),
      minimize: note('minimize'),
      setFullScreen: async (fullScreen) => {
        Object.assign(window, { isFullScreen: fullScreen })
        return fullScreen
      },
      setTitleBarColor: note('setTitleBarColor'),
      setIcon: note('setIcon'),
    }
    return window
  }

  const desktop: TestDesktop = {
    version: 'test',
    window: null,
    calls,
    choices,
    openWindow: async () => {
      desktop.window = createWindow()
      return desktop.window
    },
    setMenu: () => {},
    pickFile: async (options) => {
      calls.push(['pickFile', options])
      return choices.shift() ?? null
    },
    pickSavePath: async (options) => {
      calls.push(['pickSavePath', options])
      return choices.shift() ?? null
    },
    writeClipboard: note('writeClipboard'),
    openExternal: note('openExternal'),
    openPath: note('openPath'),
    openPathIn: note('openPathIn'),
    showInFolder: note('showInFolder'),
    encryption: {
      isAvailable: async () => true,
      encrypt: async (text) => Buffer.from(text).reverse(),
      decrypt: async (bytes) => Buffer.from(bytes).reverse().toString(),
    },
    pages: {
      toPdf: async (html) => Buffer.from(`%PDF ${html}`),
      toPng: async (html) => Buffer.from(`PNG ${html}`),
    },
    quit: note('quit'),
  }
  return desktop
}
