import { defineConfig } from 'vitest/config'

const resolve = { tsconfigPaths: true }

export default defineConfig({
  test: {
    projects: [
      { resolve, test: { name: 'unit', include: ['src/**/*.test.{ts,tsx}'] } },
      {
        resolve,
        test: { name: 'window', include: ['tests/**/*.test.ts'], testTimeout: 60_000, hookTimeout: 60_000 },
      },
    ],
  },
})
