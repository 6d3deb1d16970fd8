import { defineConfig } from 'vitest/config'

const resolve = { tsconfigPaths: true }
// Many tests start real programs, read much or walk long ways through the window, which takes its time on a busy machine.
const patience = { testTimeout: 300_000, hookTimeout: 300_000, expect: { poll: { timeout: 20_000 } } }

// Tests state American figures and days in UTC. The servers and browsers that they start inherit this, too.
const env = {
  LC_ALL: process.platform === 'darwin' ? 'en_US.UTF-8' : 'C.UTF-8',
  // A browser would prefer it.
  LANGUAGE: '',
  TZ: 'UTC',
}

export default defineConfig({
  test: {
    env,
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
