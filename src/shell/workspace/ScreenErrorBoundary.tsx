import { Component, type ErrorInfo, type ReactNode } from 'react'
import { leavePage } from '@/core/leavePage'
import { readSession, writeSession, writeText } from '@/core/storage'
import { themeClass } from '@/core/theme'
import { Button } from '@/ui_kit/Button'
import { isLeavingForLostChunk } from '../boot/lostChunk'
import './ScreenErrorBoundary.css'

interface Props {
  children: ReactNode
  /** Reload at a crash, at most once in 15 seconds. */
  autoReload?: boolean
}
interface State {
  problem: unknown
  isCrashed: boolean
  /** The page is being reloaded: nothing is worth showing any more. */
  isLeaving: boolean
}
const RELOAD_GAP = 15_000

function mayReload() {
  const last = Number(readSession('kx_shell_crash_reload_at')) || 0
  if (Date.now() - last < RELOAD_GAP) return false
  writeSession('kx_shell_crash_reload_at', String(Date.now()))
  // Without storage nothing would stop the next crash from reloading again.
  return readSession('kx_shell_crash_reload_at') !== null
}

function openOrders() {
  writeText('marketplace', 'prom')
  writeText('kx_page', 'orders')
  location.hash = '#orders/prom'
  leavePage()
}

/** Keeps a crash inside its own part of the page. */
export default class ScreenErrorBoundary extends Component<Props, State> {
  override state: State = { problem: null, isCrashed: false, isLeaving: false }
  static getDerivedStateFromError(problem: unknown) {
    return { problem, isCrashed: true }
  }
  override componentDidCatch(problem: unknown, { componentStack }: ErrorInfo) {
    console.error('Screen crash:', problem, componentStack)
    if (this.props.autoReload && !isLeavingForLostChunk() && mayReload()) {
      this.setState({ isLeaving: true })
      leavePage()
    }
  }
  override render() {
    const { problem, isCrashed, isLeaving } = this.state
    if (!isCrashed) return this.props.children
    if (isLeaving || isLeavingForLostChunk()) return null
    const screen = (
      <section className="screen-crash" role="alert">
        <h2>Щось пішло не так на цьому екрані</h2>
        <pre>{problem instanceof Error ? problem.message : String(problem)}</pre>
        <div>
          <Button size="lg" kind="primary" onClick={openOrders}>
            На замовлення
          </Button>
          <Button size="lg" onClick={() => leavePage()}>
            Перезавантажити
          </Button>
        </div>
      </section>
    )
    // Around the whole shell there is no theme left.
    return this.props.autoReload ? <div className={`screen-crash-page ${themeClass()}`}>{screen}</div> : screen
  }
}
