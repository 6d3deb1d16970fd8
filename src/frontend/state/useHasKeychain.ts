import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Without a keychain, passwords and keys last only until the program ends, and the window must say so. */
export const useHasKeychain = () => useWorkbenchStore((state) => state.secretEncryptionAvailable)
