/*
 * Lets the seller order a call now, in a while or at a chosen time, and then confirms it. The form
 * starts from an offer built once, keeps what was typed as a wish, and sends it through a guarded
 * write. On success the server's text goes into the panel, which CallbackDone reads.
 */
import { type FormEvent, useState } from 'react'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { clockOf, localDay } from '@/core/time'
import { useKeptText } from '@/core/useKeptText'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { TypedText } from '../mascot/TypedText'
import { CALLBACK_WHEN_OPTIONS, type CallbackWhen } from '../onboarding'
import { postCallback } from '../widget/assistantData'
import { failureText } from '../widget/failureText'
import { useAssistant } from '../widget/useAssistant'

/** The wish waits for whoever leaves and comes back. */
const guard = writeGuard()

/**
 * The form that a datetime-local input takes, in local time; toISOString would give UTC and shift
 * the hour.
 */
const localMinute = (date: Date) => `${localDay(date)}T${clockOf(date)}`

/**
 * The minutes are cut off: 14:35 offers 16:00. Hours past 23 roll over, so 23:40 offers 01:00 of
 * the next day.
 */
function inTwoHours() {
  const date = new Date()
  date.setHours(date.getHours() + 2, 0)
  return localMinute(date)
}

export function AssistantCallbackForm() {
  const { state, panel, update, leaveCallback } = useAssistant()
  // Held in state so that it stays the same between renders; the comparison below would otherwise
  // see the clock's progress as the seller's edit.
  const [offered] = useState(() => ({
    when: 'now' as CallbackWhen,
    time: inTwoHours(),
    phone: state.context?.phone ?? '',
  }))
  // A wish counts as changed by its time or phone; another choice of `when` alone doesn't count.
  const [wish, setWish, dropWish] = useKeptText(
    'callback',
    offered,
    ({ time, phone }) => time !== offered.time || phone !== offered.phone,
  )
  const { when, time, phone } = wish
  const { write, isBusy, failure } = useWrite({ ...ONLY_ONCE, guard })
  // Only digits count, so spaces and brackets do no harm: +380 and nine more digits make 12. A
  // time is required just for 'at', and a cleared field parses to NaN.
  const canSend = !isBusy && phone.replace(/\D/g, '').length >= 10 && (when !== 'at' || !Number.isNaN(Date.parse(time)))

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    async function order() {
      // The input's text has no zone and is read as local time, then sent as UTC: 16:00 at UTC+3
      // goes out as 13:00Z.
      const at = when === 'at' ? new Date(time).toISOString() : undefined
      const doneText = await postCallback({ phone, when, topic: panel.callbackTopic, at })
      // Reached only after the post has succeeded; a failure throws before it, and the wish stays
      // for another try.
      dropWish(wish)
      return doneText
    }
    // The panel may show something else by the time the answer comes.
    void write(order, { onDone: (doneText) => update({ mode: 'done', doneText }) })
  }
  return (
    <form className="gb-stack" onSubmit={handleSubmit}>
      <h3 className="gb-title">Зробимо за вас</h3>
      <p>Наш спеціаліст подзвонить і налаштує все разом з вами. Коли зручно?</p>
      <GlassSeg
        size="sm"
        ariaLabel="Коли подзвонити"
        options={CALLBACK_WHEN_OPTIONS}
        value={when}
        onChange={(when) => setWish({ ...wish, when })}
      />
      {when === 'at' && (
        <input
          type="datetime-local"
          className="lg-input"
          aria-label="Час дзвінка"
          min={localMinute(new Date())}
          value={time}
          onChange={(event) => setWish({ ...wish, time: event.target.value })}
        />
      )}
      <TextField
        label="Телефон"
        type="tel"
        inputMode="tel"
        autoComplete="tel"
        placeholder="+380…"
        value={phone}
        onChange={(phone) => setWish({ ...wish, phone })}
      />
      <ErrorNote>{failure && failureText(failure, 'Не вдалося надіслати — спробуйте ще раз')}</ErrorNote>
      <div className="gb-buttons" data-fill>
        <Button type="submit" size="lg" kind="primary" disabled={!canSend}>
          {isBusy ? 'Надсилаю…' : 'Подзвоніть мені'}
        </Button>
        <Button size="lg" onClick={leaveCallback}>
          Назад
        </Button>
      </div>
    </form>
  )
}

/**
 * Relies on doneText having been put into the panel by the form's onDone.
 */
export function CallbackDone() {
  const { panel, leaveCallback } = useAssistant()
  return (
    <>
      <TypedText text={panel.doneText} />
      <div className="gb-buttons" data-fill>
        <Button size="lg" kind="primary" onClick={leaveCallback}>
          Добре
        </Button>
      </div>
    </>
  )
}
