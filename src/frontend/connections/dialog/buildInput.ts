import { engineOf, inferFileType } from '@/frontend/connections/engineOptions'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { fileNameOf } from '@/shared/fileNameOf'
import type { ConnectionForm } from './connectionForm'

/** The saved connection behind the form: one that is edited, or a new one whose first connect failed. */
export type SavedConnection =
  { kind: 'none' } | { kind: 'firstSave'; id: string } | { kind: 'edited'; profile: ConnectionProfile }

const portOf = (text: string, fallback: number) => Number(text) || fallback

const nameOf = ({ name, filePath, database, host, sourceType }: ConnectionForm) => {
  if (name.trim()) return name.trim()
  const { category, label } = engineOf(sourceType)
  if (category === 'file') return fileNameOf(filePath.trim()) || `${label} Source`
  return database.trim() || host.trim() || label
}

/** Absent keeps the stored secret, an empty text removes it. */
const secretOf = (typed: string, clearsStored: boolean, isEdited: boolean) =>
  typed || !isEdited || clearsStored ? typed : undefined

/** Settings that the form has no field for and a save would drop. They are kept only for the same engine. */
const protectionsOf = (form: ConnectionForm, saved: SavedConnection) => {
  const kept = saved.kind === 'edited' && saved.profile.type === form.sourceType ? saved.profile : undefined
  return {
    readOnly: form.sourceType === 'access' || (kept?.readOnly ?? false),
    samplePackId: kept?.samplePackId,
  }
}

/** Only the secret of the chosen sign-in goes along: the stored one of the other stays. */
const tunnelOf = (form: ConnectionForm, isEdited: boolean): Partial<ConnectionProfileInput> => {
  if (!form.sshEnabled) return {}
  const sshTunnel = {
    enabled: true,
    host: form.sshHost.trim(),
    port: portOf(form.sshPort, 22),
    username: form.sshUser.trim(),
  }
  if (form.sshSignIn === 'password') {
    return { sshTunnel, sshPassword: secretOf(form.sshPassword, form.clearStoredSshPassword, isEdited) }
  }
  return {
    sshTunnel: { ...sshTunnel, privateKeyPath: form.sshKeyPath.trim() },
    sshPassphrase: secretOf(form.sshPassphrase, form.clearStoredSshPassphrase, isEdited),
  }
}

export const identityOf = (saved: SavedConnection): Pick<ConnectionProfileInput, 'id' | 'isSample'> => {
  if (saved.kind === 'none') return {}
  if (saved.kind === 'firstSave') return { id: saved.id }
  return { id: saved.profile.id, isSample: saved.profile.isSample }
}

/** What a test or a save receives. */
export const buildInput = (filled: ConnectionForm, saved: SavedConnection): ConnectionProfileInput => {
  const engine = engineOf(filled.sourceType)
  const form =
    engine.category === 'file'
      ? { ...filled, sourceType: inferFileType(filled.filePath) ?? filled.sourceType }
      : filled
  const common = {
    ...identityOf(saved),
    ...protectionsOf(form, saved),
    name: nameOf(form),
    type: form.sourceType,
    environment: form.environment,
  }
  if (engine.category === 'file') return { ...common, filePath: form.filePath.trim(), authMode: 'none' }

  const isEdited = saved.kind === 'edited'
  return {
    ...common,
    host: form.host.trim(),
    port: portOf(form.port, engine.defaultPort),
    database: form.database.trim(),
    authMode: form.authMode,
    username: form.username.trim(),
    password: secretOf(form.password, form.clearStoredPassword, isEdited),
    encryptTls: form.encryptTls,
    trustServerCertificate: form.trustServerCertificate,
    ...tunnelOf(form, isEdited),
  }
}
