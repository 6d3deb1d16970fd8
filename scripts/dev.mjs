import { ensureBrowser } from './browser.mjs'
import { ensureBuild } from './build.mjs'
import { ensurePackages } from './packages.mjs'
import { root } from './program.mjs'

const PORT = 5173

ensurePackages()
process.env.TESSAREL_BROWSER = await ensureBrowser()
await ensureBuild()

// The program as `npm start` opens it, but its page follows its source. The kit has a page of its own.
const { createServer } = await import('vite')
const server = await createServer({
  configFile: `${root}vite.config.ts`,
  server: { host: '127.0.0.1', port: PORT, strictPort: true, hmr: { clientPort: PORT } },
})
await server.listen()
process.env.TESSAREL_DEV_SERVER = `http://127.0.0.1:${PORT}/`
console.log(`The kit is at ${process.env.TESSAREL_DEV_SERVER}kit.html`)
await import(`${root}dist/backend/main.js`)
