/*
 * Stages the sources of the ZozorUD demo in its own sandbox, then reports success or hands the
 * session to the SQL, wizard or insights view. Both exported functions go through the same
 * staging: reuse a session that already has the sources, else enter the demo sandbox, open the
 * missing samples and add them one by one. Failures travel as thrown errors up to the exported
 * functions, which report them, while null means the user has moved on and nothing is shown.
 */
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import {
  hasZozorUdFederationDemoSources,
  SAMPLE_FEDERATION_SANDBOX_ID as SANDBOX_ID,
  ZOZORUD_DEMO_SOURCES,
} from '@/shared/samples/zozorUdDemo'
import { useFederationStore } from './federationStore'
import {
  DEMO_TITLE,
  handleOpenFederationInsights,
  handleOpenFederationSql,
  handleOpenFederationWizard,
} from './handOffs'
import { openSandbox, showSandboxView } from './savedSandboxes'

const ZOZORUD_FEDERATION_SESSION_NAME = 'ZozorUD · SQLite + Excel + CSV'
const STAGED =
  'Staged ZozorUD.sqlite + Q4_Targets.xlsx + regions.csv — ready to join in SQL, Wizard, Worksheets, or Vuzuveru!'

/**
 * Called anew after every await, because a state object taken earlier doesn't show what the store
 * has changed since.
 */
const federation = useFederationStore.getState

const findMissing = () =>
  ZOZORUD_DEMO_SOURCES.filter(({ alias }) => !federation().sources.some((staged) => staged.alias === alias))

/** Throws the reported error. Without an error the user has just turned to another sandbox. */
const giveUp = (): null => {
  const { error } = federation()
  if (error) throw new Error(error)
  return null
}

/** Opens the sample's sandbox where it is saved and opens; else an empty session takes its id. */
const enterDemoSession = async (): Promise<boolean> => {
  const isSaved = (await federation().loadSavedSandboxes()).some(({ id }) => id === SANDBOX_ID)
  if (isSaved) {
    const opened = await openSandbox(SANDBOX_ID)
    // Only a warning about a demo source that is still missing counts; warnings about other
    // sources in the saved sandbox don't stop the demo.
    const failed = opened?.warnings.find(({ alias }) => findMissing().some((demo) => demo.alias === alias))
    if (failed) throw new Error(`${failed.alias}: ${failed.error}`)
    // Null without an error means the user turned away, so this gives false. Null with an error
    // falls through to the empty session below.
    if (opened || !federation().error) return opened !== null
  }
  // Read before `ensureSession`, which makes the demo's session the current one. The session left
  // behind is closed only if it held no sources, so staged work stays.
  const { sessionId: left, sources } = federation()
  if (!(await federation().ensureSession(ZOZORUD_FEDERATION_SESSION_NAME, SANDBOX_ID))) return false
  if (left && left !== SANDBOX_ID && sources.length === 0) await workbench.federation.closeSession(left)
  return true
}

/** Succeeds only with all three sources staged, and else fails with the first that isn't. */
const stageZozorUdFederationDemo = async (): Promise<{
  sessionId: string
  alreadyStaged: boolean
} | null> => {
  const { sessionId, sources } = federation()
  if (sessionId && hasZozorUdFederationDemoSources(sources)) return { sessionId, alreadyStaged: true }
  if (!(await enterDemoSession())) return giveUp()

  // The samples open side by side, but their sources are added in turn below, so that each step
  // can check the session and stop at the first failure.
  const missing = await Promise.all(
    findMissing().map(async (demo) => ({
      ...demo,
      ...(await workbench.samples.open(demo.source.connectionId)),
    })),
  )
  if (missing.length > 0) {
    // The sample brings its connections, its sandbox and a saved query.
    const { loadSavedSandboxes, refreshSandboxArtifacts } = federation()
    await Promise.all([
      useWorkbenchStore.getState().refreshConnections(),
      loadSavedSandboxes(),
      refreshSandboxArtifacts(),
    ])
  }
  for (const { alias, rowBudget, source, catalog } of missing) {
    // The user may switch sandboxes during any of the awaits. Without this check the next source
    // would be added to whichever session is open by then.
    if (federation().sessionId !== SANDBOX_ID) return null
    // Without a table of the expected name the first one in the catalog is taken, and with an
    // empty catalog the expected name stays.
    const table = catalog.tables.find(({ name }) => name === source.tableName) ?? catalog.tables[0]
    const tableName = table?.name ?? source.tableName
    if (!(await federation().addSource({ alias, rowBudget, source: { ...source, tableName } })))
      return giveUp()
  }
  return { sessionId: SANDBOX_ID, alreadyStaged: false }
}

/** For the sandbox view itself, which the user may leave meanwhile. */
export const loadZozorUdDemo = async (): Promise<void> => {
  try {
    // Sources that were already staged give true and an abandoned run gives undefined, so only a
    // fresh staging shows the toast.
    if ((await stageZozorUdFederationDemo())?.alreadyStaged === false) showToast(STAGED, 'success')
  } catch (error) {
    reportFailure(error, 'Could not load ZozorUD cross-source demo')
  }
}

export type DemoMode = 'sandbox' | 'sql' | 'wizard' | 'insight'

export const launchZozorUdFederationDemo = async (mode: DemoMode): Promise<void> => {
  try {
    const demo = await stageZozorUdFederationDemo()
    if (!demo) return
    switch (mode) {
      case 'sandbox':
        showSandboxView()
        if (!demo.alreadyStaged) showToast(STAGED, 'success')
        return
      case 'sql':
        // Awaited here, as in the other cases, so that a rejected hand-off reaches the catch
        // below.
        return await handleOpenFederationSql(demo.sessionId)
      case 'wizard':
        return await handleOpenFederationWizard(demo.sessionId)
      case 'insight':
        return await handleOpenFederationInsights(demo.sessionId, DEMO_TITLE)
    }
  } catch (error) {
    reportFailure(error, 'Could not launch ZozorUD Cross-Source Sandbox demo')
  }
}
