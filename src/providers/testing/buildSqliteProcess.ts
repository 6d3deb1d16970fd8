import { build } from 'vite'

/** The engine's process runs what is built, whose source may have changed since. */
export const setup = async (): Promise<void> => {
  await build({
    configFile: 'vite.backend.config.ts',
    logLevel: 'warn',
    build: { rolldownOptions: { input: ['src/providers/sqlite/process/sqliteProcess.ts'] } },
  })
}
