import { useRef, useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import type { ShopRecord } from '@/core/shop'
import { useFollowed } from '@/core/useFollowed'
import { spelledTemplate } from '@/settings/chatTemplate'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { shopPart } from '@/shops/shopsData'
import { CheckLine } from '@/ui_kit/CheckLine'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { saveForm } from '@/ui_kit/saveForm'
import { STANDARD_TTN_SMS } from '../connections'
import { refuseGap } from '../templates'
import { saveAutoTtnSms } from './connectionsData'

const NOTE_MS = 4_000

function noteOf(isOn: boolean, seeded: number | undefined) {
  if (!isOn) return 'Вимкнено'
  return seeded ? `Увімкнено. ${seeded} наявних замовлень позначено (SMS їм не підуть)` : 'Увімкнено'
}

const partOf = ({ sms_auto_ttn, sms_ttn_template }: ShopRecord) => ({
  enabled: sms_auto_ttn,
  template: sms_ttn_template ?? '',
})
const NAMES = { enabled: 'Авто-SMS клієнту при появі ТТН', template: 'Шаблон' }

export function AutoTtnSms({ shop, onChanged }: ShopCardProps) {
  const [isOn, setOn] = useFollowed(shop.sms_auto_ttn)
  const [note, setNote] = useState('')
  const { texts, saved, field, markSaved } = useCardTexts({ template: shop.sms_ttn_template ?? '' })
  const { write, isBusy, error, done } = useWrite({ doneMs: NOTE_MS, otherwise: byStatus })
  // Saving the template as its field is left would swallow the very press that ends the paid SMS.
  const isBoxPressed = useRef(false)

  async function store(enabled: boolean) {
    const template = spelledTemplate(texts.template.trim())
    if (enabled) refuseGap(template.replace(/\{(ttn|name)\}/g, ''))
    // Leaving the template must not start the paid SMS again that a colleague has just ended.
    const form = {
      opened: { enabled: isOn, template: saved.template.trim() },
      typed: { enabled, template },
      names: NAMES,
    }
    const { whole, answer } = await saveForm(shopPart('ttn-sms', shop.id, partOf), form, (now) =>
      saveAutoTtnSms(shop.id, now.enabled, now.template || null),
    )
    setOn(whole.enabled)
    setNote(noteOf(whole.enabled, answer?.seeded))
    markSaved({ template: whole.template })
  }
  // A template that is typed on and left during a save is saved after it.
  const save = (enabled: boolean) => write(() => store(enabled), { isChoice: true })
  const choose = async (enabled: boolean) => (await save(enabled)) && onChanged()
  /** Whoever goes on to another field or card must not lose the editor; the editor's own button waits for this save. */
  const leaveTemplate = async (next: Element | null) =>
    (await save(true)) && !next?.closest('[data-shop-card]') && onChanged()

  return (
    <div className="shop-box">
      <fieldset className="contact-check" disabled={isBusy} onPointerDown={() => (isBoxPressed.current = true)}>
        <CheckLine checked={isOn} onChange={choose}>
          Авто-SMS клієнту при появі ТТН
        </CheckLine>
      </fieldset>
      <p className="shop-hint">
        Коли виписується ТТН — клієнт автоматично отримує SMS з номером для відстеження. При вмиканні наявні замовлення
        НЕ отримають SMS (тільки нові).
      </p>
      {isOn && (
        <TextField
          {...field('template')}
          className="contact-wide"
          label="Шаблон (необов'язково)"
          placeholder={STANDARD_TTN_SMS}
          hint="{ttn} — номер ТТН, {name} — ім'я клієнта. Порожньо = стандартний текст."
          onFocus={() => (isBoxPressed.current = false)}
          // A look at another window is no leaving: the field has the focus again on the way back.
          onBlur={({ target, relatedTarget }) =>
            isBoxPressed.current || target === document.activeElement || leaveTemplate(relatedTarget)
          }
        />
      )}
      {done !== null && <Note tone="positive">{note}</Note>}
      <ErrorNote error={error} />
    </div>
  )
}
