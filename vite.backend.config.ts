/*
 * Builds the Node side of the program into dist/backend: the main entry and four more for workers
 * and a process, with source maps, for Node 20.
 */
import { defineConfig } from 'vite'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  build: {
    ssr: true,
    // Threads and processes begin with a file of their own.
    rolldownOptions: {
      input: [
        'src/backend/main.ts',
        'src/backend/data/sqlCheckWorker.ts',
        'src/backend/worksheets/worksheetWorker.ts',
        'src/providers/duckdb/copyWorker.ts',
        'src/providers/sqlite/process/sqliteProcess.ts',
      ],
    },
    outDir: 'dist/backend',
    emptyOutDir: false,
    target: 'node20',
    sourcemap: true,
  },
})
