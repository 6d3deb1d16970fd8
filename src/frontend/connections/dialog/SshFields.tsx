/*
 * Renders the tunnel settings: host, port and user, then either a password or a private key with
 * its passphrase. Values live in the dialog store's `form` and change one field at a time. The
 * selected sign-in decides both which inputs appear here and which secret `buildInput` sends.
 */
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Field } from '@/frontend/ui/Field'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextField } from '@/frontend/ui/TextField'
import { useConnectionDialog } from './connectionDialogStore'
import { PathField } from './PathField'
import { SecretField } from './SecretField'

/**
 * These values are compared by `buildInput` as well: 'password' sends no key path, and the other
 * choice sends the path with the passphrase.
 */
const SIGN_INS = [
  { value: 'password', label: 'Password' },
  { value: 'key', label: 'Private Key' },
] as const

/**
 * Switching the sign-in only hides the other inputs. Their text stays in the form and returns when
 * the user switches back, but it is not sent meanwhile.
 */
export const SshFields = () => {
  // A blank or unreadable `sshPort` is allowed while typing; `buildInput` turns it into 22.
  const { form, saved, change, handlePickKey } = useConnectionDialog()
  const hasKeychain = useHasKeychain()
  // Undefined for a new connection, so `tunnel?.hasStoredPassword` is undefined too and
  // `SecretField` takes the secret as not stored.
  const tunnel = saved.kind === 'edited' ? saved.profile.sshTunnel : undefined
  return (
    <div className="grid grid-cols-[minmax(0,1fr)_72px_minmax(0,1fr)] gap-3 rounded-lg border border-line bg-subtle p-3">
      <Field label="SSH Host">
        <TextField value={form.sshHost} onChange={(sshHost) => change({ sshHost })} />
      </Field>
      <Field label="SSH Port">
        <TextField
          value={form.sshPort}
          onChange={(sshPort) => change({ sshPort })}
          placeholder="22"
          inputMode="numeric"
          className="font-mono text-sm"
        />
      </Field>
      <Field label="SSH User">
        <TextField value={form.sshUser} onChange={(sshUser) => change({ sshUser })} />
      </Field>
      <div className="col-span-full flex">
        <SegmentedControl
          aria-label="SSH sign-in"
          options={SIGN_INS}
          value={form.sshSignIn}
          onChange={(sshSignIn) => change({ sshSignIn })}
        />
      </div>
      {form.sshSignIn === 'password' ? (
        <SecretField
          label="SSH Password"
          value={form.sshPassword}
          onChange={(sshPassword) => change({ sshPassword })}
          placeholder="SSH Password (optional)"
          storedPlaceholder={`SSH Password ${hasKeychain ? 'saved in OS Keychain' : 'kept for now'} (leave blank to keep)`}
          isStored={tunnel?.hasStoredPassword}
          clears={form.clearStoredSshPassword}
          onClears={(clearStoredSshPassword) => change({ clearStoredSshPassword })}
          className="col-span-full"
        />
      ) : (
        <>
          <PathField
            label="Private Key File"
            value={form.sshKeyPath}
            onChange={(sshKeyPath) => change({ sshKeyPath })}
            onBrowse={handlePickKey}
            placeholder="~/.ssh/id_ed25519"
            className="col-span-full"
          />
          <SecretField
            label="Key Passphrase"
            value={form.sshPassphrase}
            onChange={(sshPassphrase) => change({ sshPassphrase })}
            placeholder="Passphrase (optional)"
            storedPlaceholder="Passphrase saved in OS Keychain (leave blank to keep)"
            isStored={tunnel?.hasStoredPassphrase}
            clears={form.clearStoredSshPassphrase}
            onClears={(clearStoredSshPassphrase) => change({ clearStoredSshPassphrase })}
            className="col-span-full"
          />
        </>
      )}
    </div>
  )
}
