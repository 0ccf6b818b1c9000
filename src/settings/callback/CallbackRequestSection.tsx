/*
 * Takes a request for a phone call and, once it is accepted, replaces the form with a
 * confirmation. Edits are kept apart from the profile's values, and each render combines the two
 * into the wish that is checked, sent and finally confirmed.
 */
import { Check, MessageCircle, Phone } from 'lucide-react'
import { useState } from 'react'
import { ONLY_ONCE, UNKNOWN_TEXT, useWrite } from '@/core/api/useWrite'
import { sendEvent } from '@/core/events'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { SegField } from '@/ui_kit/SegField'
import { useMe } from '../meData'
import { SectionForm } from '../sectionParts'
import { CALLBACK_TIMES, type CallbackWish, requestCallback } from './callbackData'
import './callback.css'

const TIME_OPTIONS = CALLBACK_TIMES.map((time) => [time, time] as const)

export default function CallbackRequestSection() {
  const me = useMe().data
  // Holds only the fields the user has changed, so a profile that arrives late still fills the
  // untouched ones.
  const [typed, setTyped] = useState<Partial<CallbackWish>>({})
  const [sent, setSent] = useState<CallbackWish | null>(null)
  const { write, isBusy, error } = useWrite(ONLY_ONCE)
  // The defaults apply only where a field is undefined. Clearing the name stores an empty text,
  // which counts as typed, so the profile's name doesn't spring back while the user is editing.
  const { time = 'Зараз', name = me?.full_name ?? '', phone = me?.phone ?? '' } = typed
  // The trimmed copy is what gets sent and what enables the button, while the inputs keep the text
  // as typed. A phone made of spaces therefore leaves the button disabled.
  const wish = { time, name: name.trim(), phone: phone.trim() }

  async function handleSend() {
    // The confirmation depends on write returning a truthy result; otherwise the form stays with
    // its entries. The wish is the one from the render that was submitted, so the confirmation
    // names the number actually sent.
    if (await write(() => requestCallback(wish))) setSent(wish)
  }

  // Nothing resets this state, so the form returns only with a new mount.
  if (sent) return <Accepted {...sent} />
  return (
    <SectionForm className="settings-stack callback" onSubmit={handleSend}>
      <div className="settings-item">
        <span className="settings-tile" data-tone="accent">
          <Phone size={18} />
        </span>
        <div>
          <h3>Передзвонимо й допоможемо</h3>
          <p className="settings-quiet">Жива людина з команди Kordyx, без ботів.</p>
        </div>
      </div>
      <SegField
        label="Коли зручно"
        options={TIME_OPTIONS}
        value={time}
        onChange={(time) => setTyped({ ...typed, time })}
      />
      <div className="callback-fields">
        <TextField
          label="Ім'я"
          required
          placeholder="Як до вас звертатись"
          value={name}
          onChange={(name) => setTyped({ ...typed, name })}
        />
        <TextField
          label="Телефон"
          required
          type="tel"
          placeholder="+380 XX XXX XX XX"
          value={phone}
          onChange={(phone) => setTyped({ ...typed, phone })}
        />
      </div>
      <div className="settings-wrap">
        <Button
          type="submit"
          icon={Phone}
          size="lg"
          kind="primary"
          isBusy={isBusy}
          busyLabel="Надсилаю…"
          disabled={!wish.name || !wish.phone}
        >
          Замовити дзвінок
        </Button>
        <Button icon={MessageCircle} size="lg" onClick={() => sendEvent('open-support')}>
          Написати в чат
        </Button>
      </div>
      {/* After a lost answer the wish may have arrived. */}
      <ErrorNote error={error && (error === UNKNOWN_TEXT ? error : 'Не вдалось надіслати. Спробуйте ще раз.')} />
    </SectionForm>
  )
}

/**
 * «Завтра» is lower-cased to fit mid-sentence, whereas «Зараз» is swapped for a phrase meaning
 * soon.
 */
const Accepted = ({ time, phone }: CallbackWish) => (
  <div className="settings-stack callback" role="status">
    <div className="settings-item">
      <span className="settings-tile" data-tone="positive">
        <Check size={18} />
      </span>
      <div>
        <h3>Заявку прийнято</h3>
        <p className="settings-quiet">
          Зателефонуємо {time === 'Зараз' ? 'найближчим часом' : time.toLowerCase()} на {phone}.
        </p>
      </div>
    </div>
  </div>
)
