import type { ChannelName } from './channels'

// biome-ignore lint/suspicious/noExplicitAny: the widest function type, which every signature must fit
export type Signature = (...args: any[]) => unknown

/** One member of `workbench` that asks the back end: its channel, and how many arguments it sends. */
export interface RequestMember<F extends Signature = Signature> {
  readonly channel: ChannelName
  readonly argumentCount: number
  /** Never there: it carries the type only. */
  readonly signature?: F
}

/** `F` reads as the handler does: plain arguments in, the plain reply out. */
export const request = <F extends Signature>(
  channel: ChannelName,
  argumentCount: Required<Parameters<F>>['length'],
): RequestMember<F> => ({ channel, argumentCount })
