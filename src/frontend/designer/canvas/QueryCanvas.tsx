/*
 * Turns the graph's tables and joins into React Flow nodes and edges, and turns connections and
 * drags on the canvas back into edits. React Flow reports each card's size after drawing it; the
 * sizes are kept here and flow into the nodes, the line routes, the pan limits and the fit. The
 * canvas stays transparent until all cards have a height and the first fit has run.
 */
import type { Size } from '@/frontend/ui/overlay/place'
import '@xyflow/react/base.css'
import './canvas.css'
import { Background, type Connection, type NodeChangeset, ReactFlow, useReactFlow } from '@xyflow/react'
import { Maximize, Minus, Plus } from 'lucide-react'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { editGraph, useWizardCatalog } from '@/frontend/designer/visualQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { addJoin } from '@/shared/designer/graphEdits'
import { CARD_WIDTH, fitCards, keepInSight, MAX_ZOOM, MIN_ZOOM, panExtent } from './canvasGeometry'
import { moveCards, useCanvasStore } from './canvasStore'
import { listCardColumns } from './cardColumns'
import {
  type CardNode,
  drawJoinLines,
  fromFlowId,
  type JoinLine,
  type PlacedCard,
  toFlowId,
} from './flowRecords'
import { JoinEdge } from './JoinEdge'
import { TableCardNode } from './TableCardNode'

/**
 * Both maps stay outside the component because React Flow compares them by identity; maps made on
 * each render would have it mount the cards and lines anew.
 */
const nodeTypes = { tableCard: TableCardNode }
const edgeTypes = { joinEdge: JoinEdge }
const START_VIEWPORT = { x: 16, y: 12, zoom: 1 }
const NO_LINKS = { hideAttribution: true }

/**
 * Read at each call, so a change in the motion preference counts from the next move on.
 */
const glide = () => ({ duration: prefersStill() ? 0 : 150 })

/**
 * Ids are turned back from their flow form before the graph sees them. A connection without a
 * handle id is taken to mean the column `id`.
 */
const handleConnect = ({ source, sourceHandle, target, targetHandle }: Connection) =>
  editGraph((ir) =>
    addJoin(
      ir,
      { tableId: fromFlowId(source), columnName: fromFlowId(sourceHandle ?? 'id') },
      { tableId: fromFlowId(target), columnName: fromFlowId(targetHandle ?? 'id') },
    ),
  )

/**
 * Compares the cards, not the columns, so a line from a card back to itself is refused.
 */
const joinsTwoCards = ({ source, target }: Connection | JoinLine) => source !== target

/** The graph's tables as cards and its joins as lines. The store has their places; only their sizes are kept here. */
export const QueryCanvas = (pane: Size) => {
  const flow = useReactFlow()
  const catalog = useWizardCatalog()
  const tables = useWorkbenchStore((state) => state.wizardIr.tables)
  const joins = useWorkbenchStore((state) => state.wizardIr.joins)
  // Keyed by the graph's table id, not the flow id. A card has no entry until it is first
  // measured.
  const [sizes, setSizes] = useState<Partial<Record<string, Size>>>({})
  const [selectedNodeId, setSelectedNodeId] = useState<string>()

  // The measured size has to be handed back with each node, since React Flow keeps a node without
  // one hidden.
  const nodes = useMemo(
    () =>
      tables.map(
        ({ id, name, position }): CardNode => ({
          id: toFlowId(id),
          type: 'tableCard',
          position,
          measured: sizes[id],
          selected: id === selectedNodeId,
          ariaLabel: `Table ${name}`,
          data: { paneHeight: pane.height },
        }),
      ),
    [tables, sizes, selectedNodeId, pane.height],
  )
  // The same cards as plain boxes for the geometry. A height of 0 marks a card not yet measured,
  // and the column names come from the function that the card body uses, so both list the same
  // rows.
  const cards = useMemo(
    () =>
      tables.map(
        (table): PlacedCard => ({
          ...table.position,
          width: CARD_WIDTH,
          height: sizes[table.id]?.height ?? 0,
          tableId: table.id,
          columnNames: listCardColumns(table, joins, catalog).map(({ name }) => name),
        }),
      ),
    [tables, sizes, joins, catalog],
  )
  const edges = useMemo(() => drawJoinLines(joins, cards), [joins, cards])

  const onNodesChange = (changes: NodeChangeset<CardNode>) => {
    // Going through the tables gives both forms of the id and passes over changes for cards no
    // longer in the graph.
    for (const { id } of tables) {
      for (const change of changes.getForNode(toFlowId(id))) {
        // One call may bring the sizes of several cards, so each update builds on the one before
        // it.
        if (change.type === 'dimensions') setSizes((known) => ({ ...known, [id]: change.dimensions }))
        else if (change.type === 'select') {
          // Picking B while A is selected brings two changes in either order. A's deselection
          // clears the state just when A is still the one held, so it cannot wipe out B.
          setSelectedNodeId((before) => (change.selected ? id : before === id ? undefined : before))
        } else if (change.type === 'position' && change.position) {
          const place = keepInSight(change.position, flow.getViewport(), pane.height, sizes[id]?.height)
          moveCards((table) => (table.id === id ? place : undefined))
        }
      }
    }
  }

  const lanes = edges.flatMap(({ data }) => data?.detour ?? [])
  // Each detour adds a box without size at its lane's left end, so fitting and panning allow for
  // lines that run beyond the cards.
  const boxes = [...cards, ...lanes.map(({ left, y }) => ({ x: left, y, width: 0, height: 0 }))]

  // Cards that come or go, and a new layout, are brought into view. Cards that are moved are not.
  const isMeasured = cards.every(({ height }) => height > 0)
  // Ids alone make up the signature, so a drag leaves it as it is. Adding a third card takes it
  // from "a|b" to undefined, and to "a|b|c" once the card has its height.
  const signature = isMeasured ? tables.map(({ id }) => id).join('|') : undefined
  const layoutNumber = useCanvasStore((state) => state.layoutNumber)
  const [fitted, setFitted] = useState<{ layout: number; count: number }>()
  // An effect event reads the latest boxes and pane without making them dependencies; as
  // dependencies they would refit the view during every drag.
  const onNewCards = useEffectEvent((layout: number) => {
    // With two cards fitted and three now present, `cards[2]` is the new one. This relies on new
    // tables being added at the end of the list; if none were added it is undefined.
    const newest = fitted && cards[fitted.count]
    // Only a new layout glides. The first fit and fits after cards come or go jump straight there.
    void flow.setViewport(
      fitCards(boxes, pane, newest),
      fitted && layout !== fitted.layout ? glide() : undefined,
    )
    setFitted({ layout, count: cards.length })
  })
  useEffect(() => {
    // The viewport can't be set before React Flow is ready, so readiness is a dependency too and
    // the effect runs again when it comes.
    if (signature && flow.viewportInitialized) onNewCards(layoutNumber)
  }, [signature, layoutNumber, flow.viewportInitialized])

  const [[left, top], [right, bottom]] = panExtent(boxes, pane)
  // `panExtent` is called on every render, so its four numbers are the dependencies: React Flow
  // gets the same array as long as they don't change.
  const extent = useMemo(
    (): ReturnType<typeof panExtent> => [
      [left, top],
      [right, bottom],
    ],
    [left, top, right, bottom],
  )

  return (
    <>
      <ReactFlow
        className={cx('query-canvas transition-opacity', !fitted && 'opacity-0')}
        nodes={nodes}
        edges={edges}
        nodeTypes={nodeTypes}
        edgeTypes={edgeTypes}
        onNodesChange={onNodesChange}
        onConnect={handleConnect}
        isValidConnection={joinsTwoCards}
        defaultViewport={START_VIEWPORT}
        minZoom={MIN_ZOOM}
        maxZoom={MAX_ZOOM}
        translateExtent={extent}
        autoPanOnNodeDrag={false}
        edgesFocusable={false}
        deleteKeyCode={null}
        selectionKeyCode={null}
        multiSelectionKeyCode={null}
        panActivationKeyCode={null}
        proOptions={NO_LINKS}
      >
        <Background gap={18} size={1.25} />
      </ReactFlow>
      <div className="absolute right-2.5 bottom-2.5 flex rounded-md border border-hairline bg-surface p-px shadow-low">
        <IconButton icon={Minus} size="small" label="Zoom out" onClick={() => void flow.zoomOut(glide())} />
        <IconButton icon={Plus} size="small" label="Zoom in" onClick={() => void flow.zoomIn(glide())} />
        <IconButton
          icon={Maximize}
          size="small"
          label="Fit tables"
          onClick={() => void flow.setViewport(fitCards(boxes, pane), glide())}
        />
      </div>
    </>
  )
}
