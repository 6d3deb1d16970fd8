import { defineConfig } from 'vitest/config'

const resolve = { tsconfigPaths: true }
// Many tests start real programs, which take their time on a busy machine.
const patience = { testTimeout: 60_000, hookTimeout: 60_000, expect: { poll: { timeout: 20_000 } } }
// A test in the window is many steps, each of which fails by itself after 30 s.
const longRoads = { testTimeout: 300_000 }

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
        test: { name: 'window', include: ['tests/**/*.test.ts'], isolate: false, ...patience, ...longRoads },
      },
    ],
  },
})
