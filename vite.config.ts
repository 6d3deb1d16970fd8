import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

/** The first frame waits for the script, which paints the chosen theme. */
const paintOnceThemed: Plugin = {
  name: 'paint-once-themed',
  transformIndexHtml: {
    order: 'post',
    handler: (html) => html.replaceAll('<script type="module"', '<script type="module" blocking="render"'),
  },
}

export default defineConfig({
  root: fileURLToPath(new URL('src/frontend', import.meta.url)),
  resolve: { tsconfigPaths: true },
  plugins: [react(), tailwindcss(), paintOnceThemed],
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
