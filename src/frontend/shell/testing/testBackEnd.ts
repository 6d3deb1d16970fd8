import type { RequestTable } from '@/bridge/requestTable'
import { socket } from '@/frontend/shell/link'
import type { Written } from '@/shared/writtenJson'

/** In a test under Node, these handlers answer whatever the page's code asks. */
export const answerPageWith = (requests: RequestTable): void => {
  socket.request = (channel, args) => requests.answer(channel, { ...args })
}

/** What the page has written for a handler. */
export const readWritten = <T>(json: Written<T>): T =>
  JSON.parse(json.map((piece) => new TextDecoder().decode(piece)).join(''))
