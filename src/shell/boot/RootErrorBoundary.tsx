/*
 * Catches errors thrown while React draws the tree below and shows a page with a reload button
 * instead. A crash caused by a lost chunk is first answered with a reload; other crashes are
 * reported to the server.
 */
import { Component, type ReactNode } from 'react'
import { namesLostChunk } from '@/core/api/failures'
import { isLeavingForLostChunk, reloadForLostChunk } from './lostChunk'
import './RootErrorBoundary.css'
import { reportCrash } from './startData'

const textOf = (problem: unknown) => (problem instanceof Error ? problem.message : String(problem))
/**
 * In V8 the stack starts with the message, so for a one-line message the second line is the
 * innermost frame.
 */
const firstFrame = (problem: unknown) => (problem instanceof Error ? (problem.stack?.split('\n')[1]?.trim() ?? '') : '')

/** The last net: whatever crashes, there is a page with a way on. */
export default class RootErrorBoundary extends Component<{ children: ReactNode }, { isCrashed: boolean }> {
  override state = { isCrashed: false }
  static getDerivedStateFromError() {
    return { isCrashed: true }
  }
  override componentDidCatch(problem: unknown) {
    const msg = textOf(problem)
    // Leaving is not part of the state, so forceUpdate makes render ask again and draw nothing
    // instead of the crash page. No report is sent in this case.
    if (isLeavingForLostChunk() || (namesLostChunk(msg) && reloadForLostChunk())) return this.forceUpdate()
    // The query is left out of the report, as it can carry auth_token.
    const url = location.pathname + location.hash
    reportCrash({ kind: 'react-root', msg: msg.slice(0, 500), src: firstFrame(problem), url })
  }
  override render() {
    if (!this.state.isCrashed) return this.props.children
    if (isLeavingForLostChunk()) return null
    return (
      <div className="root-crash" role="alert">
        <h1>Не вдалося відкрити сторінку</h1>
        <p>Ми вже отримали звіт про помилку. Спробуйте оновити.</p>
        <button type="button" onClick={() => location.reload()}>
          Оновити сторінку
        </button>
      </div>
    )
  }
}
