import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import { buildInput } from './buildInput'
import { useConnectionDialog } from './connectionDialogStore'
import { SecretField } from './SecretField'

export const SshFields = () => {
  const form = useConnectionDialog((state) => state.form)
  const change = useConnectionDialog((state) => state.change)
  const saved = useConnectionDialog((state) => state.saved)
  const hasPassword = saved.kind === 'edited' && saved.profile.sshTunnel?.hasStoredPassword === true
  const keepsPassword = hasPassword && !form.clearStoredSshPassword
  const keyPath = buildInput(form, saved).sshTunnel?.privateKeyPath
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
      <SecretField
        label="SSH Password"
        value={form.sshPassword}
        onChange={(sshPassword) => change({ sshPassword })}
        placeholder={
          keepsPassword
            ? 'SSH Password saved in OS Keychain (leave blank to keep)'
            : 'SSH Password (optional)'
        }
        stored={
          hasPassword
            ? {
                clears: form.clearStoredSshPassword,
                onClears: (clearStoredSshPassword) => change({ clearStoredSshPassword }),
              }
            : undefined
        }
        className="col-span-full"
      />
      {keyPath && (
        <p className="col-span-full text-muted text-xs">
          Signs in with the key <code className="select-text">{keyPath}</code>
        </p>
      )}
    </div>
  )
}
