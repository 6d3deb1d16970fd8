import { CircleAlert } from 'lucide-react'
import { Component, type ReactNode } from 'react'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { extractErrorMessage } from '@/shared/errorMessage'

interface ViewBoundaryProps {
  /** For a place too small for the usual message. */
  fallback?: (message: string, retry: () => void) => ReactNode
  children: ReactNode
}

type State = { failure: null } | { failure: { message: string } }

/** A view that fails takes neither the window with it nor the work in the other views. */
export class ViewBoundary extends Component<ViewBoundaryProps, State> {
  override state: State = { failure: null }

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { message: extractErrorMessage(error) } }
  }

  override render() {
    const { failure } = this.state
    if (!failure) return this.props.children
    const retry = () => this.setState({ failure: null })
    if (this.props.fallback) return this.props.fallback(failure.message, retry)
    return (
      <div role="alert" className="h-full">
        <EmptyState
          icon={CircleAlert}
          title="This view could not be shown"
          titleAs="h1"
          actions={<Button onClick={retry}>Try Again</Button>}
        >
          {failure.message}
        </EmptyState>
      </div>
    )
  }
}
