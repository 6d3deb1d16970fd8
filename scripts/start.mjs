import { prepare } from './prepare.mjs'
import { runProgram } from './program.mjs'

await prepare()
// npm moves to the project's folder; names of files on the command line count from where the user stands.
process.chdir(process.env.INIT_CWD ?? process.cwd())
await runProgram()
