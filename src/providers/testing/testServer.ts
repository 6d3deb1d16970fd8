/** A database server that runs for the tests of one file; the user may do everything. */
export interface TestServer {
  host: string
  port: number
  username: string
  password: string
}
