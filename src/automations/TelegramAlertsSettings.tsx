import { Bell, Send } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { NotificationChannels } from './NotificationChannels'
import { AlertSwitches } from './notify/AlertSwitches'
import { ManualChatIds } from './notify/ManualChatIds'
import { sendTestAlert, useNotifyPrefs } from './notifyData'

/** A section of the settings, or a dialog of its own. */
export default function TelegramAlertsSettings({ embedded, onClose }: { embedded?: boolean; onClose: () => void }) {
  if (embedded) return <AlertSettings onLeave={onClose} />
  return (
    <Dialog
      icon={Bell}
      title="Telegram алерти"
      subtitle="Префікс [Назва ФОП] у всіх повідомленнях"
      maxWidth={480}
      zIndex={1300}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body">
            <AlertSettings onLeave={close} />
          </div>
          <DialogFooter>
            <Button size="lg" kind="ghost" onClick={close}>
              Закрити
            </Button>
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}

function AlertSettings({ onLeave }: { onLeave: () => void }) {
  const read = useNotifyPrefs()
  function openAutomations() {
    onLeave()
    location.hash = 'automations'
  }
  return (
    <Loaded read={read} isEmpty={(prefs) => !prefs.telegram_configured} empty={UNAVAILABLE}>
      {(prefs) => (
        <div className="auto-stack auto-section">
          <NotificationChannels />
          <TestMessage />
          {canDo('settings') && <ManualChatIds />}
          <AlertSwitches prefs={prefs} />
          <p className="kx-hint">
            Діють на всі ваші ФОПи одразу. Сповіщення про відмову, повернення й скасування — в{' '}
            <button type="button" className="auto-plain auto-link" onClick={openAutomations}>
              Автоматизації → «Мені»
            </button>
            .
          </p>
        </div>
      )}
    </Loaded>
  )
}

const UNAVAILABLE = (
  <Note tone="warning">
    <b>Telegram-сповіщення тимчасово недоступні</b>
    <br />
    Спробуйте пізніше або напишіть у підтримку.
  </Note>
)

function TestMessage() {
  const { write, isBusy, error } = useWrite({ otherwise: 'помилка' })
  const [bot, setBot] = useState('')
  async function send() {
    setBot('')
    setBot((await sendTestAlert()).bot?.username ?? '—')
  }
  return (
    <>
      <div>
        <Button icon={Send} isBusy={isBusy} busyLabel="Відправляю…" onClick={() => write(send)}>
          Тестове повідомлення
        </Button>
      </div>
      {bot && <Note tone="positive">Бот: @{bot}</Note>}
      <ErrorNote error={error} />
    </>
  )
}
