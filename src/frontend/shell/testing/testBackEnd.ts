import type { RequestTable } from '@/bridge/requestTable'
import { socket } from '@/frontend/shell/link'

/** In a test under Node, these handlers answer whatever the page's code asks. */
export const answerPageWith = (requests: RequestTable): void => {
  socket.request = (channel, args) => requests.answer(channel, { ...args })
  socket.requestWithJson = (channel, argument) =>
    requests.answer(channel, {
      0: JSON.parse(argument.map((slice) => new TextDecoder().decode(slice)).join('')),
    })
}
