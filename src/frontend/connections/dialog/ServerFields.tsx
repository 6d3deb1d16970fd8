/*
 * Renders the form section for server engines: address, sign-in, encryption and, when switched on,
 * the SSH tunnel. It keeps no state of its own; each input shows a value from the store's `form`
 * and sends its one changed field to `change`. The engine decides which inputs appear, and the
 * saved connection decides whether the password counts as stored. Enter in the user name or
 * password goes to `connectOnEnter`, which starts a save and connect.
 */
import { ShieldCheck } from 'lucide-react'
import type { ServerEngine } from '@/frontend/connections/engineOptions'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Callout } from '@/frontend/ui/Callout'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { cx } from '@/frontend/ui/cx'
import { Field } from '@/frontend/ui/Field'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextField } from '@/frontend/ui/TextField'
import { isSignIn, NO_KEYCHAIN_NOTE, useConnectionDialog } from './connectionDialogStore'
import { connectOnEnter } from './connectOnEnter'
import { AUTOFOCUS, firstFocus } from './firstFocus'
import { SecretField } from './SecretField'
import { SshFields } from './SshFields'

/**
 * The modes that can be picked here. A profile may carry another, such as 'os_integrated', which
 * stays in `form.authMode` and is sent unchanged unless a segment is chosen.
 */
const AUTH_MODES = [
  { value: 'sql', label: 'SQL Auth' },
  { value: 'entra_mfa', label: 'Entra ID (MFA)' },
] as const

/** Oracle's client has no such choice. */
const trustLabels: Partial<Record<ServerEngine['type'], string>> = {
  sqlserver: 'Trust server certificate (for local / self-signed SQL Server)',
  postgres: 'Trust server certificate (for local / self-signed PostgreSQL)',
  mysql: 'Trust server certificate (for local / self-signed MySQL)',
}

export const ServerFields = ({ engine }: { engine: ServerEngine }) => {
  const dialog = useConnectionDialog()
  const { form, saved, change } = dialog
  const isOracle = engine.type === 'oracle'
  // Undefined for an engine without an entry, which hides the trust checkbox.
  const trustLabel = trustLabels[engine.type]

  // Changes only wording in this section: the password placeholders, and the warning shown when
  // there is no keychain.
  const hasKeychain = useHasKeychain()
  // Only 'username' and 'password' matter here. Another answer, such as 'connect', leaves the
  // focus to a different part of the dialog.
  const begins = firstFocus(dialog)

  // The password field receives only typed text, never the stored password. With
  // `hasStoredPassword` true and the field blank, `buildInput` sends undefined and the stored one
  // stays; after "Clear saved" it sends '' and the stored one is removed. A new connection has no
  // profile, so `isStored` is false and the clear button does not appear.
  return (
    <>
      <div className="grid grid-cols-[minmax(0,1fr)_72px_minmax(0,1fr)] gap-3">
        <Field label="Host">
          <TextField value={form.host} onChange={(host) => change({ host })} placeholder="localhost" />
        </Field>
        <Field label="Port">
          <TextField
            value={form.port}
            onChange={(port) => change({ port })}
            inputMode="numeric"
            className="font-mono text-sm"
          />
        </Field>
        <Field label={isOracle ? 'Service Name' : 'Database'}>
          <TextField
            value={form.database}
            onChange={(database) => change({ database })}
            placeholder={isOracle ? 'FREEPDB1' : 'ZozorUD'}
          />
        </Field>
      </div>
      {engine.type === 'sqlserver' && (
        <SegmentedControl
          aria-label="Sign-in"
          options={AUTH_MODES}
          value={form.authMode}
          onChange={(authMode) => change({ authMode })}
        />
      )}
      <div className="grid grid-cols-[minmax(0,2fr)_minmax(0,3fr)] gap-3">
        <Field label="Username">
          <TextField
            {...(begins === 'username' && AUTOFOCUS)}
            value={form.username}
            onChange={(username) => change({ username })}
            onKeyDown={connectOnEnter}
            placeholder="analyst_ro"
            className={cx(isSignIn(dialog) && !form.username.trim() && '[&>input]:border-accent')}
          />
        </Field>
        <SecretField
          begins={begins === 'password'}
          label="Password"
          value={form.password}
          onChange={(password) => change({ password })}
          onKeyDown={connectOnEnter}
          placeholder={hasKeychain ? 'Stored in OS Keychain' : 'Kept until the program ends'}
          storedPlaceholder={`${hasKeychain ? 'Saved in OS Keychain' : 'Kept for now'} (leave blank to keep)`}
          isStored={saved.kind === 'edited' && saved.profile.hasStoredPassword}
          clears={form.clearStoredPassword}
          onClears={(clearStoredPassword) => change({ clearStoredPassword })}
        />
      </div>
      {!hasKeychain && <Callout kind="warning">{NO_KEYCHAIN_NOTE}</Callout>}
      <div className="flex flex-wrap gap-x-6 gap-y-2">
        <Checkbox checked={form.sshEnabled} onChange={(sshEnabled) => change({ sshEnabled })}>
          Use SSH Tunnel
        </Checkbox>
        {!isOracle && (
          <Checkbox checked={form.encryptTls} onChange={(encryptTls) => change({ encryptTls })}>
            <span className="flex items-center gap-1.5">
              <ShieldCheck className="text-muted" />
              Encrypt Connection (TLS)
            </span>
          </Checkbox>
        )}
      </div>
      {isOracle && (
        <p className="text-muted text-sm">
          To encrypt the connection, write the host as tcps://host:2484/service.
        </p>
      )}
      {form.sshEnabled && <SshFields />}
      {trustLabel && (
        <Checkbox
          checked={form.trustServerCertificate}
          onChange={(trustServerCertificate) => change({ trustServerCertificate })}
        >
          {trustLabel}
        </Checkbox>
      )}
    </>
  )
}
