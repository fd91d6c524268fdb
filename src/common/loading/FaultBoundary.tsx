import { Component, type ReactNode } from 'react'
import { logError } from '../../platform/log'

interface Props {
  children: ReactNode
  /** What stands in place of contents that could not be drawn; `again` draws them anew. */
  fallback: (again: () => void) => ReactNode
}

/** When a part of the page can't be drawn, only that part is replaced; the rest stays. */
export class FaultBoundary extends Component<Props, { faulty: boolean }> {
  override state = { faulty: false }

  static getDerivedStateFromError() {
    return { faulty: true }
  }

  override componentDidCatch(error: unknown) {
    logError('页面显示出错', error)
  }

  override render() {
    if (!this.state.faulty) return this.props.children
    return this.props.fallback(() => this.setState({ faulty: false }))
  }
}
