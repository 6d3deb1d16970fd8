/*
 * Groups the queries left unsaved by the last session by connection and shows a card for each
 * group. Clicking a card reopens its whole group, and the cross discards that group after a
 * confirmation. Both actions pass only the connection's id to the store of left queries, whose
 * hook supplies the list shown here.
 */
import { FilePen, X } from 'lucide-react'
import {
  discardLeftQueries,
  openLeftQueries,
  useLeftQueries,
} from '@/frontend/state/unsavedQueries/leftQueriesStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { IconButton } from '@/frontend/ui/IconButton'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { CardGrid } from './CardGrid'
import { HomeSection } from './HomeSection'

/**
 * The titles serve the dialog alone, as its count and its text; what gets discarded is decided by
 * the connection's id.
 */
const askToDiscard = async (connectionId: string | undefined, titles: string[]) => {
  const isSure = await confirm({
    title: `Discard ${countOf(titles.length, 'unsaved query', 'unsaved queries')}?`,
    text: titles.join(', '),
    confirm: 'Discard',
    danger: true,
  })
  // Anything but a confirmation leaves the queries as they are.
  if (isSure) await discardLeftQueries(connectionId)
}

/** What was not saved when the program ended, a card for each connection. */
export const UnsavedQueriesSection = () => {
  const queries = useLeftQueries()
  const connections = useWorkbenchStore((state) => state.connections)
  // The id may be undefined, or belong to no saved connection. A federation id then gets its own
  // name, and the rest share the last fallback.
  const nameOf = (connectionId: string | undefined) =>
    connections.find(({ id }) => id === connectionId)?.name ??
    (isFederationConnectionId(connectionId) ? 'Cross-Source Sandbox' : 'Without a connection')
  // A Set keeps the first occurrence of each id: queries of a, b and a give two cards, a before b.
  // Queries with an undefined id also fall into one group.
  const connectionIds = [...new Set(queries.map(({ connectionId }) => connectionId))]
  // With nothing left over, the heading disappears too, so the home view can include this section
  // unconditionally.
  if (queries.length === 0) return null
  return (
    <HomeSection title="Unsaved Queries From Last Time" count={queries.length}>
      <CardGrid>
        {connectionIds.map((connectionId) => {
          // Strict equality matches undefined as well, so queries without a connection find their
          // own card.
          const titles = queries
            .filter((query) => query.connectionId === connectionId)
            .map(({ title }) => title)
          const name = nameOf(connectionId)
          return (
            <Card
              key={connectionId ?? ''}
              icon={FilePen}
              title={name}
              detail={<Truncate>{titles.join(', ')}</Truncate>}
              aria-label={`Open the unsaved queries of ${name}`}
              onClick={() => void openLeftQueries(connectionId)}
              actions={
                <IconButton
                  icon={X}
                  label={`Discard the unsaved queries of ${name}`}
                  tooltip="Discard"
                  size="small"
                  onClick={() => void askToDiscard(connectionId, titles)}
                />
              }
            />
          )
        })}
      </CardGrid>
    </HomeSection>
  )
}
