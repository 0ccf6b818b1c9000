import { readText } from '@/core/storage'
import './WaitingScreen.css'

/** What is on the page while it is not yet known who is there. */
export default function WaitingScreen() {
  const isDark = (readText('theme') ?? 'dark') === 'dark'
  return (
    <div className={`kx-root gate-wait${isDark ? ' dark' : ''}`} role="status">
      Kordyx…
    </div>
  )
}
