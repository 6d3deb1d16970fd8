/*
 * Draws the assistant's side panel out of three stores: the workbench, the AI settings and the
 * conversation. Mounting loads the settings, and once that has ended, a question left in the
 * workbench store is taken and sent. The work at hand is found once here and handed to the strip,
 * the conversation and the prompt box, so that they agree on it.
 */
import { Sparkles, X } from 'lucide-react'
import { useEffect } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { loadAiConfig, selectActiveModel, useAiSettingsStore } from './aiSettingsStore'
import { takePendingPrompt, useConversationStore } from './conversationStore'
import { ActiveQueryStrip } from './drawer/ActiveQueryStrip'
import { Conversation } from './drawer/Conversation'
import { ModelSettings } from './drawer/ModelSettings'
import { PrivacyPanel } from './drawer/PrivacyPanel'
import { PromptBox } from './drawer/PromptBox'
import { describeModel, findRemoteOllamaHost } from './offeredModels'
import { findWorkAtHand } from './workAtHand'

const ModelTag = () => {
  const model = useAiSettingsStore(useShallow(selectActiveModel))
  const isLoopback = useAiSettingsStore(({ aiConfig }) => !findRemoteOllamaHost(aiConfig.ollamaBaseUrl))
  if (!model) return null
  // Ollama on another machine doesn't count as local, since the questions leave this one.
  const isLocal = model.provider === 'ollama' && isLoopback
  return (
    <Tag tone={isLocal ? 'mint' : 'sky'} writing="words">
      {isLocal ? `Local Ollama · ${model.name}` : describeModel(model)}
    </Tag>
  )
}

/** Mounted while it is open; whatever must survive closing is in its two stores. */
export const AiAssistantDrawer = () => {
  const includeActiveQuery = useConversationStore((state) => state.includeActiveQuery)
  // Compared field by field, so that a rebuilt object with equal fields causes no new render.
  const work = useWorkbenchStore(useShallow((state) => findWorkAtHand(state, includeActiveQuery)))
  const pendingPrompt = useWorkbenchStore((state) => state.pendingAiPrompt)
  const configLoaded = useAiSettingsStore((state) => state.configLoaded)
  const setOpen = useWorkbenchStore((state) => state.setAiDrawerOpen)

  useEffect(loadAiConfig, [])
  // Until the settings have loaded, the store holds defaults, and the question could be refused or
  // go to the wrong model.
  useEffect(() => {
    if (configLoaded && pendingPrompt) void takePendingPrompt()
  }, [configLoaded, pendingPrompt])

  return (
    <aside
      aria-label="Query Assistant"
      className="relative flex w-100 max-w-1/2 shrink-0 flex-col border-line border-l bg-surface"
    >
      <header className="flex h-11 shrink-0 items-center gap-2 border-line border-b pr-2 pl-3">
        <Sparkles className="size-4 text-warm" />
        <h2 className="shrink-0 font-semibold text-lg">Query Assistant</h2>
        <span className="flex min-w-0 flex-1">
          <ModelTag />
        </span>
        <IconButton icon={X} label="Close Query Assistant" onClick={() => setOpen(false)} />
      </header>
      <div className="min-h-0 overflow-y-auto border-line border-b bg-subtle">
        <PrivacyPanel dialect={work.dialect} />
        <ModelSettings />
      </div>
      {work.sql && <ActiveQueryStrip work={work} />}
      <Conversation work={work} />
      <PromptBox work={work} />
    </aside>
  )
}
