/*
 * Puts the whole page together: the workbench with its frame and active view, and beside it the
 * layers that open on top. Nearly every layer follows the same pattern, in which a store flag
 * decides whether a lazily loaded component is mounted, so its code isn't needed before the first
 * opening. The root also starts the page-wide listeners once, and swaps the whole workbench for a
 * closing page when the back end is lost.
 */
import { useEffect } from 'react'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { ViewBoundary } from '@/frontend/common/ViewBoundary'
import { useBackEndStore } from '@/frontend/shell/backEndStore'
import { useFileQuestions } from '@/frontend/shell/fileDialog/fileDialogStore'
import { keepUnsavedQueries } from '@/frontend/state/unsavedQueries/keepUnsavedQueries'
import { isDockedAiOpen } from '@/frontend/state/workbench/shownView'
import { countTyping } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { GROUND_ID } from '@/frontend/ui/freeFocus'
import { Confirmations } from '@/frontend/ui/overlay/Confirmations'
import { Toasts } from '@/frontend/ui/overlay/Toasts'
import { ActiveView } from './ActiveView'
import { AppShell } from './AppShell'
import { askBeforeLeaving } from './askBeforeLeaving'
import { BackEndLost } from './BackEndLost'
import { guardClickSeries } from './guardClickSeries'
import { guardHeldKeys } from './guardHeldKeys'
import { keepFocus } from './keepFocus'
import { ProjectDialogs } from './ProjectDialogs'
import { CommandPaletteModal } from './palette/CommandPaletteModal'
import { reportUncaught } from './reportUncaught'

/**
 * The lazy parts are made once, at module level. Made during a render, each would be a new
 * component type every time, and React would unmount the open dialog and drop its state.
 */
const ConnectModal = lazyPart(() => import('@/frontend/connections/ConnectModal'), 'ConnectModal')
const DestructiveGuardrailModal = lazyPart(
  () => import('@/frontend/sqlEditor/DestructiveGuardrailModal'),
  'DestructiveGuardrailModal',
)
const ExportModal = lazyPart(() => import('@/frontend/exports/ExportModal'), 'ExportModal')
const QueryParametersModal = lazyPart(
  () => import('@/frontend/sqlEditor/QueryParametersModal'),
  'QueryParametersModal',
)

/** Each dialog loads by itself: one that is still loading must not hide another that is open. */
const WorkDialogs = () => (
  <>
    <AwaitParts>{useWorkbenchStore((state) => state.connectModalOpen) && <ConnectModal />}</AwaitParts>
    <AwaitParts>
      {useWorkbenchStore((state) => state.destructivePrompt) && <DestructiveGuardrailModal />}
    </AwaitParts>
    <AwaitParts>{useWorkbenchStore((state) => state.exportModal.open) && <ExportModal />}</AwaitParts>
    <AwaitParts>{useWorkbenchStore((state) => state.parameterPrompt) && <QueryParametersModal />}</AwaitParts>
  </>
)

const ThemePopover = lazyPart(() => import('@/frontend/appearance/ThemePopover'), 'ThemePopover')
const BrandKitStudioModal = lazyPart(
  () => import('@/frontend/appearance/BrandKitStudioModal'),
  'BrandKitStudioModal',
)

/**
 * Both layers share one AwaitParts, unlike the work dialogs above, so they also share its waiting
 * state while either one loads.
 */
const AppearanceLayers = () => {
  const showsPopover = useWorkbenchStore((state) => state.themePopoverOpen)
  const showsStudio = useBrandKitStore((state) => state.studioModalOpen)
  return (
    <AwaitParts>
      {showsPopover && <ThemePopover />}
      {showsStudio && <BrandKitStudioModal />}
    </AwaitParts>
  )
}

const SampleLibraryModal = lazyPart(
  () => import('@/frontend/samples/SampleLibraryModal'),
  'SampleLibraryModal',
)

/**
 * The hook stands on the left of &&, so it runs on every render. Behind a condition it would break
 * React's fixed order of hooks.
 */
const SampleLibrary = () => (
  <AwaitParts>{useWorkbenchStore((state) => state.sampleLibraryOpen) && <SampleLibraryModal />}</AwaitParts>
)

const AiAssistantDrawer = lazyPart(() => import('@/frontend/ai/AiAssistantDrawer'), 'AiAssistantDrawer')

const Assistant = () => <AwaitParts>{useWorkbenchStore(isDockedAiOpen) && <AiAssistantDrawer />}</AwaitParts>

const FileDialogs = lazyPart(() => import('@/frontend/shell/fileDialog/FileDialogs'), 'FileDialogs')

/**
 * The comparison matters: a bare length of 0 would be rendered as the text "0", while false
 * renders nothing.
 */
const FileQuestions = () => (
  <AwaitParts>{useFileQuestions(({ length }) => length > 0) && <FileDialogs />}</AwaitParts>
)

/**
 * Typing is counted in the capture phase, so a field that stops the event can't hide it. The
 * assistant sits outside that element, so its input isn't counted. The tabIndex of -1 lets code
 * focus the element without making it a Tab stop.
 */
const Workbench = () => (
  <>
    <AppShell>
      <div className="flex h-full">
        <div
          id={GROUND_ID}
          tabIndex={-1}
          onInputCapture={countTyping}
          className="min-w-0 flex-1 outline-none"
        >
          <ActiveView />
        </div>
        <Assistant />
      </div>
    </AppShell>
    <WorkDialogs />
    <CommandPaletteModal />
    <AppearanceLayers />
    <SampleLibrary />
    <ProjectDialogs />
    <FileQuestions />
    <Confirmations />
    <Toasts />
  </>
)

export const App = () => {
  const isLost = useBackEndStore((state) => state.isLost)
  // These functions are passed as the effects themselves, so whatever function one of them returns
  // becomes its cleanup. The empty lists make them run once per mount, not on every render.
  useEffect(reportUncaught, [])
  useEffect(guardClickSeries, [])
  useEffect(guardHeldKeys, [])
  useEffect(keepFocus, [])
  useEffect(askBeforeLeaving, [])
  useEffect(keepUnsavedQueries, [])
  // Wrapped in an arrow so that the store is read when the effect runs and initTheme is called on
  // its state.
  useEffect(() => useThemeStore.getState().initTheme(), [])
  // Has to stay below the hooks, since React needs the same hooks on every render. App itself
  // stays mounted here, so the effects above aren't cleaned up when the workbench goes away.
  if (isLost) return <BackEndLost />
  // If the back end stops while a part is loading, that part fails. The page must survive to say why.
  return (
    <ViewBoundary>
      <Workbench />
    </ViewBoundary>
  )
}
