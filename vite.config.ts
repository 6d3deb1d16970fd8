import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  root: 'src/frontend',
  resolve: {
    alias: {
      '@assets': new URL('./assets', import.meta.url).pathname,
      '@': new URL('./src', import.meta.url).pathname,
    },
  },
  plugins: [react(), tailwindcss()],
  build: { outDir: '../../dist/page', emptyOutDir: true, target: 'chrome120', assetsInlineLimit: 0 },
})
