import type { ShellEvents, ShellRequests } from '@/bridge/shell'
import { useBackEndStore } from './backEndStore'
import { BackEndSocket } from './socket'

export const socket = new BackEndSocket({
  onReopen: () => reportLoaded(),
  onLost: () => useBackEndStore.setState({ isLost: true }),
})

/** Asks the shell itself; the product's own requests go through `workbench`. */
export const askShell = <K extends keyof ShellRequests>(
  channel: K,
  ...args: Parameters<ShellRequests[K]>
): Promise<ReturnType<ShellRequests[K]>> =>
  socket.request(channel, args) as Promise<ReturnType<ShellRequests[K]>>

export const onShellEvent = <E extends keyof ShellEvents>(
  event: E,
  listener: (payload: ShellEvents[E]) => void,
) => socket.listen(event, (payload) => listener(payload as ShellEvents[E]))

/** From now on this page hears what the back end has to say. */
export const reportLoaded = () => askShell('shell:loaded')
