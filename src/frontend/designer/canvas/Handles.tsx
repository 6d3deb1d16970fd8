import { Handle, Position } from '@xyflow/react'
import type { ComponentProps } from 'react'

/** Where lines come in on the left and go out on the right. */
export const Handles = (props: Omit<ComponentProps<typeof Handle>, 'type' | 'position'>) => (
  <>
    <Handle type="target" position={Position.Left} {...props} />
    <Handle type="source" position={Position.Right} {...props} />
  </>
)
