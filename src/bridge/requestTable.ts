/*
 * Connects each request's channel with the function that answers it. `handle` looks up an area's
 * members in `REQUESTS` and stores their functions by channel; `answer` finds the function by
 * channel and calls it with the declared number of arguments.
 */
import type { WireArguments } from './protocol'
import type { RequestMember } from './request'
import { type Area, REQUESTS, type SignatureOf } from './requests'

/**
 * Lets a handler reply directly or with a promise, whatever the signature says.
 */
type Handling<F> = F extends (...args: infer A) => infer R ? (...args: A) => R | Promise<R> : never

export type HandlersOf<A extends Area> = {
  [M in keyof (typeof REQUESTS)[A]]: Handling<SignatureOf<(typeof REQUESTS)[A][M]>>
}

interface Handler {
  argumentCount: number
  run: (...args: unknown[]) => unknown
}

/** The one handler of each request. Each area of the back end adds its own at start-up. */
export class RequestTable {
  private readonly handlers = new Map<string, Handler>()

  handle<A extends Area>(area: A, handlers: Partial<HandlersOf<A>>): void {
    const members: Record<string, RequestMember> = REQUESTS[area]
    const given: [string, Handler['run']][] = Object.entries(handlers)
    for (const [name, run] of given) {
      const member = members[name]
      if (!member) throw new Error(`There is no request ${area}.${name}.`)
      // Members registered before the one that throws stay in the table.
      if (this.handlers.has(member.channel)) throw new Error(`${member.channel} has a handler already.`)
      this.handlers.set(member.channel, { argumentCount: member.argumentCount, run })
    }
  }

  async answer(channel: string, args: WireArguments): Promise<unknown> {
    const handler = this.handlers.get(channel)
    if (!handler) throw new Error(`${channel} has no handler.`)
    // With a count of 2, `{ 0: 'w1' }` becomes `'w1', undefined`, and position 2 or higher is
    // ignored.
    return handler.run(...Array.from({ length: handler.argumentCount }, (_, position) => args[position]))
  }
}
