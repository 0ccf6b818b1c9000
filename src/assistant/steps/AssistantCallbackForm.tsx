import { type FormEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { clockOf, localDay } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { TypedText } from '../mascot/TypedText'
import { CALLBACK_WHEN_OPTIONS, type CallbackWhen } from '../onboarding'
import { postCallback } from '../widget/assistantData'
import { failureText } from '../widget/failureText'
import { useAssistant } from '../widget/useAssistant'

const localMinute = (date: Date) => `${localDay(date)}T${clockOf(date)}`

function inTwoHours() {
  const date = new Date()
  date.setHours(date.getHours() + 2, 0)
  return localMinute(date)
}

export function AssistantCallbackForm() {
  const { state, panel, update, leaveCallback } = useAssistant()
  const [when, setWhen] = useState<CallbackWhen>('now')
  const [time, setTime] = useState(inTwoHours)
  const [phone, setPhone] = useState(state.context?.phone ?? '')
  const { write, isBusy, failure } = useWrite()
  const canSend = !isBusy && phone.replace(/\D/g, '').length >= 10 && (when !== 'at' || !Number.isNaN(Date.parse(time)))

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    void write(async () => {
      const at = when === 'at' ? new Date(time).toISOString() : undefined
      update({ mode: 'done', doneText: await postCallback({ phone, when, topic: panel.callbackTopic, at }) })
    })
  }
  return (
    <form className="gb-stack" onSubmit={handleSubmit}>
      <h3 className="gb-title">Зробимо за вас</h3>
      <p>Наш спеціаліст подзвонить і налаштує все разом з вами. Коли зручно?</p>
      <GlassSeg size="sm" ariaLabel="Коли подзвонити" options={CALLBACK_WHEN_OPTIONS} value={when} onChange={setWhen} />
      {when === 'at' && (
        <input
          type="datetime-local"
          className="lg-input"
          aria-label="Час дзвінка"
          min={localMinute(new Date())}
          value={time}
          onChange={(event) => setTime(event.target.value)}
        />
      )}
      <TextField
        label="Телефон"
        type="tel"
        inputMode="tel"
        autoComplete="tel"
        placeholder="+380…"
        value={phone}
        onChange={setPhone}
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
