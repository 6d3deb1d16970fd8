import { build } from 'vite'

/** The tests run the built threads and processes, which must be built anew if their source has changed. */
export const setup = async (): Promise<void> => {
  await build({
    configFile: 'vite.backend.config.ts',
    logLevel: 'warn',
    build: {
      rolldownOptions: {
        input: ['src/providers/sqlite/process/sqliteProcess.ts', 'src/backend/worksheets/worksheetWorker.ts'],
      },
    },
  })
}
