import { build } from 'vite'

/** The tests run the built engine process, so it must be built anew if its source has changed. */
export const setup = async (): Promise<void> => {
  await build({
    configFile: 'vite.backend.config.ts',
    logLevel: 'warn',
    build: { rolldownOptions: { input: ['src/providers/sqlite/process/sqliteProcess.ts'] } },
  })
}
