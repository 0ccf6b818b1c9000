/**
 * Draws a decorative layer of two nested blocks, hidden from screen readers.
 */
export function AuroraBackground() {
  return (
    <div className="aurora-root" aria-hidden>
      <div className="aurora-bg" />
    </div>
  )
}
