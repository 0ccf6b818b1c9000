import { sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { Note } from '@/ui_kit/Note'
import { useHasNotifyChannel } from './notifyData'

/** Told where news is promised that would reach nobody. */
export function NoChannelNote({ text }: { text: string }) {
  const isHeard = useHasNotifyChannel()
  if (isHeard !== false) return null
  return (
    <Note tone="warning">
      {text}{' '}
      {canDo('settings') ? (
        <button type="button" className="kx-op-link" onClick={() => sendEvent('open-notify')}>
          Підключити Telegram
        </button>
      ) : (
        'Увійдіть у застосунок Kordyx на телефоні або попросіть власника підключити Telegram.'
      )}
    </Note>
  )
}
