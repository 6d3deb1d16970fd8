import { prepare } from './prepare.mjs'
import { fail, root, runProgram } from './program.mjs'

const PORT = 5173

await prepare()

// The program as `npm start` opens it, but its page follows its source. The kit has a page of its own.
const { createServer } = await import('vite')
const server = await createServer({
  configFile: `${root}vite.config.ts`,
  server: { host: '127.0.0.1', port: PORT, strictPort: true, hmr: { clientPort: PORT } },
})
await server
  .listen()
  .catch(() => fail(`Port ${PORT} is taken. End the program that uses it, then start again.`))
process.env.TESSAREL_DEV_SERVER = `http://127.0.0.1:${PORT}/`
console.log(`The kit is at ${process.env.TESSAREL_DEV_SERVER}showcase/`)
await runProgram()
