import { mkdtempSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'vite'
import { root } from '../program.mjs'

/**
 * What a module of the program exports, built into a folder so that it can be measured alone.
 * @param {string} entry
 * @param {string} folder
 */
export const importSource = async (entry, folder) => {
  const outDir = mkdtempSync(join(folder, 'module-'))
  await build({
    configFile: false,
    logLevel: 'error',
    root,
    resolve: { tsconfigPaths: true },
    build: { lib: { entry, formats: ['es'], fileName: () => 'index.mjs' }, outDir, emptyOutDir: false },
  })
  return import(pathToFileURL(join(outDir, 'index.mjs')).href)
}
