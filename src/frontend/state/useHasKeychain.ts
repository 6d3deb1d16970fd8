import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Without one, passwords and keys last until the program ends: what the window says of them depends on it. */
export const useHasKeychain = () => useWorkbenchStore((state) => state.secretEncryptionAvailable)
