import { Send } from 'lucide-react'
import { useEffect, useState } from 'react'
import { refuseGap } from '@/conversations/templates'
import { afterSeen } from '@/core/afterSeen'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { leftAfterSending, withInserted } from '@/core/draftText'
import { readKept } from '@/core/kept'
import { useShops } from '@/core/shop'
import { useKept } from '@/core/useKept'
import type { OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { readyTexts, smsCounter } from './order/sms'
import { sendSms } from './orderMoneyData'
import './order/order.css'

const CLOSING_MS = 2_000

const keyOf = (order: OrderDetail) => `sms:${order.id}`
const guard = writeGuard()

export default function SmsComposer({ order, defaultOpen = false }: { order: OrderDetail; defaultOpen?: boolean }) {
  const shop = useShops().shops?.find(({ id }) => id === order.shop_id)
  const [isOpen, setOpen] = useState(() => defaultOpen || readKept(keyOf(order)) !== undefined)
  if (!shop?.has_sms) return null
  if (isOpen) return <SmsEditor key={order.id} order={order} onOpenChange={setOpen} />
  return (
    <Button icon={Send} className="opay-sms-opener" onClick={() => setOpen(true)}>
      SMS клієнту
    </Button>
  )
}

function SmsEditor({ order, onOpenChange }: { order: OrderDetail; onOpenChange: (isOpen: boolean) => void }) {
  const [text, setText, dropText] = useKept(keyOf(order), '')
  const [sentTo, setSentTo] = useState<string | null>(null)
  const { write, isBusy, error } = useWrite({ ...ONLY_ONCE, guard })

  // Whoever has begun the next message keeps the editor.
  const isFinished = sentTo !== null && text === ''
  useEffect(() => {
    if (!isFinished) return
    return afterSeen(() => onOpenChange(false), CLOSING_MS)
  }, [isFinished, onOpenChange])

  async function send() {
    setSentTo(null)
    const sent = text.trim()
    refuseGap(sent)
    const { phone } = await sendSms(order.id, sent)
    setSentTo(phone || order.phone)
    setText((typed) => leftAfterSending(typed, sent))
  }
  return (
    <div className="opay-sms">
      <div className="opay-buttons">
        {readyTexts(order).map((ready) => (
          <button
            key={ready.label}
            type="button"
            className="kx-chip"
            onClick={() => setText((typed) => withInserted(typed, ready.text))}
          >
            {ready.label}
          </button>
        ))}
      </div>
      <textarea
        className="lg-input"
        rows={3}
        aria-label="Текст SMS"
        placeholder="Текст SMS…"
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <div className="opay-buttons">
        <span className="kx-hint kx-tnum">{smsCounter(text)}</span>
        <Button
          kind="ghost"
          disabled={isBusy}
          onClick={() => {
            dropText()
            onOpenChange(false)
          }}
        >
          Скасувати
        </Button>
        <Button
          kind="primary"
          isBusy={isBusy}
          busyLabel="Надсилаю…"
          disabled={!text.trim()}
          onClick={() => write(send, { key: order.id })}
        >
          Надіслати SMS
        </Button>
      </div>
      {sentTo !== null && (
        <p ref={bringIntoView} className="opay-said" role="status">
          Надіслано на {sentTo}
        </p>
      )}
      <ErrorNote error={error} />
    </div>
  )
}
