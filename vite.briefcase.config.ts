/*
 * Builds two browser scripts into dist/briefcase, each through a Vite environment of its own, as
 * one environment here makes one script from one entry.
 */
import { defineConfig, type EnvironmentOptions } from 'vite'

/** One classic script, which a report carries inside itself to whatever browser its reader has. */
const script = (name: string, entry: string): EnvironmentOptions => ({
  consumer: 'client',
  build: {
    lib: { entry, name, formats: ['iife'], fileName: () => `${name}.js`, cssFileName: name },
    outDir: 'dist/briefcase',
    emptyOutDir: false,
  },
})

const environments = {
  page: script('page', 'src/briefcase/main.ts'),
  chartLibrary: script('chartLibrary', 'src/frontend/insights/charts/canvas/chartLibrary.ts'),
}

export default defineConfig({
  resolve: { tsconfigPaths: true },
  define: { 'process.env.NODE_ENV': '"production"' },
  environments,
  builder: {
    buildApp: async (builder) => {
      // Vite brings environments of its own, such as client, so only those named above are built.
      const ours = Object.values(builder.environments).filter(({ name }) => name in environments)
      await Promise.all(ours.map((environment) => builder.build(environment)))
    },
  },
})
