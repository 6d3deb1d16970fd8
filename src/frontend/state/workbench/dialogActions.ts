/*
 * Opens and closes the workbench's dialogs by setting fields in its store. Whatever a dialog
 * starts with, such as a profile, a file path or a tab, is set in the same update that opens it,
 * so it is never shown with the values of an earlier opening.
 */
import { showToast } from '@/frontend/shell/toasts'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ActionGroup } from './actionGroup'
import type { DialogActions } from './workbenchActions'

/**
 * Also the base for opening the dialog afresh, so a new field of the connect dialog belongs here
 * too.
 */
export const CONNECT_MODAL_CLOSED = {
  connectModalOpen: false,
  connectInitialType: null,
  editingConnection: null,
  connectSignInMode: false,
}

export const createDialogActions: ActionGroup<DialogActions> = (set, get) => {
  // Sets all four fields of CONNECT_MODAL_CLOSED, and so needs no reset first.
  const openConnectModalFor = (profile: ConnectionProfile, connectSignInMode: boolean) =>
    set({
      connectModalOpen: true,
      connectInitialType: profile.type,
      editingConnection: profile,
      connectSignInMode,
    })

  return {
    // After a profile was edited, the spread clears editingConnection and connectSignInMode, and
    // the dialog starts on a new connection.
    openConnectModal: (initialType) =>
      set({ ...CONNECT_MODAL_CLOSED, connectModalOpen: true, connectInitialType: initialType ?? null }),
    openEditConnectionModal: (profile) => openConnectModalFor(profile, false),
    openSignInConnectionModal: (profile) => openConnectModalFor(profile, true),
    closeConnectModal: () => set(CONNECT_MODAL_CLOSED),

    openSaveProjectModal: () => {
      if (get().connections.length > 0) set({ saveProjectModalOpen: true })
      else showToast('Add a connection before saving a project.')
    },
    closeSaveProjectModal: () => set({ saveProjectModalOpen: false }),
    openOpenProjectModal: (filePath) =>
      set({ openProjectModalOpen: true, openProjectInitialFilePath: filePath ?? null }),
    closeOpenProjectModal: () => set({ openProjectModalOpen: false, openProjectInitialFilePath: null }),

    openExportModal: (payload) => set({ exportModal: { ...payload, open: true } }),
    // Only the flag changes and the payload stays. The next opening replaces the whole object, so
    // nothing of it is carried over.
    closeExportModal: () => set(({ exportModal }) => ({ exportModal: { ...exportModal, open: false } })),

    // Opening this way keeps the initial tab of the last time. Closing drops only the background
    // tab.
    setThemePopoverOpen: (open) =>
      set(open ? { themePopoverOpen: true } : { themePopoverOpen: false, themePopoverBackgroundTab: null }),
    openThemePopover: ({ tab = 'palette', backgroundTab = null } = {}) =>
      set({
        themePopoverOpen: true,
        themePopoverInitialTab: tab,
        themePopoverBackgroundTab: backgroundTab,
      }),
    // Goes through the two actions above, so that opening starts at the palette and closing
    // forgets the background tab.
    toggleThemePopover: () => {
      if (get().themePopoverOpen) get().setThemePopoverOpen(false)
      else get().openThemePopover()
    },

    setCommandPaletteOpen: (open) => set({ commandPaletteOpen: open }),
    openAboutModal: (tab = 'overview') => set({ aboutModalOpen: true, aboutModalInitialTab: tab }),
    setAboutModalOpen: (open) => set({ aboutModalOpen: open }),
  }
}
