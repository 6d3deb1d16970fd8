import type { RequestTable } from '@/bridge/requestTable'
import { socket } from '@/frontend/shell/link'

/** In a test under Node, these handlers answer whatever the page's code asks. */
export const answerPageWith = (requests: RequestTable): void => {
  socket.request = (channel, args) => requests.answer(channel, { ...args })
}
