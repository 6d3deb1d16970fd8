import { type ComponentType, lazy } from 'react'

/** A component whose code is fetched when it is first drawn: `lazyPart(() => import('…'), 'SqlEditorView')`. */
export const lazyPart = <Name extends string, Props>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) => lazy(async () => ({ default: (await load())[name] }))
