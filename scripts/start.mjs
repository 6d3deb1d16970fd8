import { ensureBrowser } from './browser.mjs'
import { ensureBuild } from './build.mjs'
import { ensurePackages } from './packages.mjs'
import { root } from './program.mjs'

ensurePackages()
process.env.TESSAREL_BROWSER = await ensureBrowser()
await ensureBuild()
await import(`${root}dist/backend/main.js`)
