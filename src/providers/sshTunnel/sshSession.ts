import type { Client, ClientChannel } from 'ssh2'

/** Signs in again if the connection was lost, for example after the machine has slept. */
export class SshSession {
  private client?: Promise<Client>

  constructor(private readonly signIn: () => Promise<Client>) {}

  /** Connects to a server as the SSH server sees it. */
  async openChannel(host: string, port: number): Promise<ClientChannel> {
    const client = await this.getClient()
    return new Promise((resolve, reject) =>
      client.forwardOut('127.0.0.1', 0, host, port, (error, channel) => {
        if (error) reject(new Error(`The SSH server can't reach ${host}:${port}: ${error.message}`))
        else resolve(channel)
      }),
    )
  }

  end(): void {
    this.client?.then(
      (client) => client.end(),
      () => {},
    )
  }

  private getClient(): Promise<Client> {
    if (this.client) return this.client
    const forget = () => {
      this.client = undefined
    }
    const client = this.signIn()
    client.then((signedIn) => signedIn.on('close', forget), forget)
    this.client = client
    return client
  }
}
