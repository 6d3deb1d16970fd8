import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { FrameActions } from './workbenchActions'

export const createFrameActions: ActionGroup<FrameActions> = () => ({
  bootstrap: notBuilt('bootstrap'),
  setActiveView: notBuilt('setActiveView'),
  openExternalUrl: notBuilt('openExternalUrl'),
  showToast: notBuilt('showToast'),
  clearToast: notBuilt('clearToast'),
  openConnectModal: notBuilt('openConnectModal'),
  openEditConnectionModal: notBuilt('openEditConnectionModal'),
  openSignInConnectionModal: notBuilt('openSignInConnectionModal'),
  closeConnectModal: notBuilt('closeConnectModal'),
  openSaveProjectModal: notBuilt('openSaveProjectModal'),
  closeSaveProjectModal: notBuilt('closeSaveProjectModal'),
  openOpenProjectModal: notBuilt('openOpenProjectModal'),
  closeOpenProjectModal: notBuilt('closeOpenProjectModal'),
  openExportModal: notBuilt('openExportModal'),
  closeExportModal: notBuilt('closeExportModal'),
  setThemePopoverOpen: notBuilt('setThemePopoverOpen'),
  openThemePopover: notBuilt('openThemePopover'),
  toggleThemePopover: notBuilt('toggleThemePopover'),
  setCommandPaletteOpen: notBuilt('setCommandPaletteOpen'),
  openAboutModal: notBuilt('openAboutModal'),
  setAboutModalOpen: notBuilt('setAboutModalOpen'),
})
