import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import subsetFont from 'subset-font'
import { defineConfig, type Plugin } from 'vite'

/** The first frame waits for the script, which paints the chosen theme. */
const paintOnceThemed: Plugin = {
  name: 'paint-once-themed',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => html.replaceAll('<script type="module"', '<script type="module" blocking="render"'),
  },
}

/** We write in the weights 400 to 700, and without ligatures. */
const USED_OF_A_FONT = {
  targetFormat: 'woff2',
  variationAxes: { wght: { min: 400, max: 700 } },
  keepFeatures: ['ccmp', 'kern', 'locl', 'mark', 'mkmk', 'tnum'],
} as const

/** The rest is half of the two fonts that every start loads. They keep all their characters. */
const trimFonts: Plugin = {
  name: 'trim-fonts',
  async generateBundle(_, bundle) {
    const everyCharacter = Array.from({ length: 0x10000 }, (_, code) => String.fromCharCode(code)).join(' ')
    for (const file of Object.values(bundle)) {
      if (file.type !== 'asset' || !/-latin-wght-.*\.woff2$/.test(file.fileName)) continue
      file.source = await subsetFont(Buffer.from(file.source), everyCharacter, USED_OF_A_FONT)
    }
  },
}

/** The first frame waits for the text's font, which would else be asked for only after the script has run. */
const preloadFont: Plugin = {
  name: 'preload-font',
  transformIndexHtml: (_, { bundle = {} }) =>
    Object.keys(bundle)
      .filter((file) => file.includes('/inter-latin-wght-'))
      .map((file) => ({
        tag: 'link',
        attrs: { rel: 'preload', as: 'font', crossorigin: true, href: `/${file}` },
      })),
}

export default defineConfig({
  root: fileURLToPath(new URL('src/frontend', import.meta.url)),
  resolve: { tsconfigPaths: true },
  plugins: [react(), tailwindcss(), paintOnceThemed, trimFonts, preloadFont],
  build: {
    outDir: '../../dist/page',
    emptyOutDir: false,
    target: 'chrome120',
    assetsInlineLimit: 0,
    // The page comes from this machine, and the user who starts the program reads what the build says.
    chunkSizeWarningLimit: 5000,
    rolldownOptions: {
      // A library of the query canvas carries a hint for a compiler that we don't run.
      onLog: (level, log, print) => {
        if (log.code !== 'MODULE_LEVEL_DIRECTIVE') print(level, log)
      },
    },
  },
})
