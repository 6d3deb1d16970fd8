import { defineConfig } from 'vitest/config'

const resolve = { tsconfigPaths: true }
// Many tests start real programs, read much or walk long ways through the window, which takes its time on a busy machine.
const patience = { testTimeout: 300_000, hookTimeout: 300_000, expect: { poll: { timeout: 20_000 } } }

export default defineConfig({
  test: {
    projects: [
      {
        resolve,
        test: {
          name: 'unit',
          include: ['src/**/*.test.{ts,tsx}'],
          globalSetup: 'src/providers/testing/buildPrograms.ts',
          ...patience,
        },
      },
      {
        resolve,
        test: { name: 'window', include: ['tests/**/*.test.ts'], isolate: false, ...patience },
      },
    ],
  },
})
