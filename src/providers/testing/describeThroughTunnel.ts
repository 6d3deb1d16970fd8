/*
 * Defines a test that reaches the given database server through a temporary SSH server. It follows
 * one connection through its life: refused while the host key is unknown, opened once the key is
 * listed, and usable again after the SSH connections were cut.
 */
import { expect, onTestFinished, test } from 'vitest'
import { ProviderRegistry } from '@/providers/registry/providerRegistry'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { describeWithSshServer } from './describeWithSshServer'
import { eventually } from './eventually'
import { stubKnownHosts } from './stubKnownHosts'
import type { TestServer } from './testServer'

/** What every provider must do for a server that an SSH server stands in front of. */
export const describeThroughTunnel = (server: TestServer, target: ConnectionProfile) =>
  describeWithSshServer('through an SSH server', (ssh) => {
    const profile = { ...target, sshTunnel: ssh.tunnel }
    const secrets = { password: server.password, sshPassword: ssh.password }

    test('a saved connection opens, and outlives a lost line', async () => {
      const registry = new ProviderRegistry({
        get: async () => profile,
        getSecrets: async () => secrets,
        touchLastConnected: async () => {},
      })
      onTestFinished(() => registry.disconnectAll())
      // With no host listed, connecting must fail with an error that shows the fingerprint of the
      // server's key.
      stubKnownHosts('')
      await expect(registry.connectById(profile.id)).rejects.toThrow(ssh.fingerprint)

      stubKnownHosts(ssh.hostKeys.ed25519)
      expect(await registry.testConnection(profile)).toMatchObject({ ok: true })
      await registry.connectById(profile.id)
      ssh.dropConnections()
      // The first attempts may still meet the dead connection, so a failed query is repeated until
      // one gets through over a new sign-in.
      await eventually(async () => {
        const result = await registry.executeQuery({ connectionId: profile.id, sql: 'SELECT 1 AS one' })
        expect(result.resultSets).toMatchObject([{ rows: [{ one: 1 }] }])
      })
    })
  })
