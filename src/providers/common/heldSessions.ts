import { NotRunError } from './answerQuery'
import { CONNECTION_CLOSED } from './turns'

/** What a run may tell of itself before it has a session. */
export interface SessionWish {
  queryId?: string
  /** Its text may open a transaction, which the server tells only when the run is over. */
  beginsTransaction?: boolean
}

export interface TurnOutcome<Session> {
  /** The session, where the next run is to go on in it. */
  keep?: Session
  /** The transaction ended without the user's word. */
  wasRolledBack?: boolean
}

interface Turn<Session> {
  /** None: any session of the pool will do. */
  held?: Session
  end(outcome?: TurnOutcome<Session>): void
}

interface Waiter<Session> extends SessionWish {
  resolve(turn: Turn<Session>): void
  reject(error: Error): void
}

/**
 * The sessions that the user's transaction keeps between runs. While a run is at work in it the others wait,
 * in their order: in another session their changes would be committed at once.
 */
export class HeldSessions<Session> {
  private readonly idle: Session[] = []
  private waiting: Waiter<Session>[] = []
  private isTransactionBusy = false

  /** Nobody waits for a session that is held for another reason. */
  constructor(private readonly holdsTransaction: (session: Session) => boolean = () => true) {}

  get sessions(): readonly Session[] {
    return this.idle
  }

  takeTurn(wish: SessionWish): Promise<Turn<Session>> {
    return new Promise((resolve, reject) => {
      this.waiting.push({ ...wish, resolve, reject })
      this.advance()
    })
  }

  /** Answers whether the query was still waiting. */
  cancel(queryId: string): boolean {
    const waiter = this.waiting.find((each) => each.queryId === queryId)
    this.waiting = this.waiting.filter((each) => each !== waiter)
    waiter?.reject(new NotRunError('Query cancelled.'))
    return waiter !== undefined
  }

  /** Answers the sessions that are left to close. */
  close(): Session[] {
    this.refuseWaiting(CONNECTION_CLOSED)
    return this.idle.splice(0)
  }

  private advance(): void {
    while (!this.isTransactionBusy) {
      const waiter = this.waiting.shift()
      if (!waiter) return
      const held = this.idle.pop()
      const isOwner = Boolean(waiter.beginsTransaction || (held && this.holdsTransaction(held)))
      this.isTransactionBusy = isOwner
      waiter.resolve({ held, end: (outcome = {}) => this.endTurn(isOwner, outcome) })
    }
  }

  private endTurn(isOwner: boolean, { keep, wasRolledBack }: TurnOutcome<Session>): void {
    if (keep) this.idle.push(keep)
    if (!isOwner) return
    this.isTransactionBusy = false
    if (wasRolledBack) {
      this.refuseWaiting('This statement was not run: the transaction that it waited for has broken off.')
    }
    this.advance()
  }

  private refuseWaiting(reason: string): void {
    for (const waiter of this.waiting.splice(0)) waiter.reject(new NotRunError(reason))
  }
}
