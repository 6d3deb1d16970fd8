import { ensureBrowser } from './browser.mjs'
import { ensureBuild } from './build.mjs'
import { ensurePackages } from './packages.mjs'
import { root } from './program.mjs'

ensurePackages()
process.env.TESSAREL_BROWSER = await ensureBrowser()
await ensureBuild()
// npm moves to the project's folder; names of files on the command line count from where the user stands.
process.chdir(process.env.INIT_CWD ?? process.cwd())
await import(`${root}dist/backend/main.js`)
