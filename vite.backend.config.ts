import { defineConfig } from 'vite'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  build: {
    ssr: 'src/backend/main.ts',
    outDir: 'dist/backend',
    emptyOutDir: false,
    target: 'node20',
    sourcemap: true,
  },
})
