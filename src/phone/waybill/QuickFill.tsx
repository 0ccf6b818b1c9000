import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseRecipient, uncheckedParts } from '@/waybills/waybillData'
import { GlassButton } from '../controls'
import { FlashLine } from '../screen_kit/FlashLine'
import type { NpPlaceState } from '../screen_kit/NpPlacePicker'
import { TextArea } from '../screen_kit/pieces'
import { type PersonFields, useFoundPerson } from './useFoundPerson'

interface Props extends PersonFields {
  shopId: number
  place: NpPlaceState
}

/** Fills the recipient's fields from a block of text that the buyer wrote. */
export function QuickFill({ shopId, place, ...fields }: Props) {
  const [text, setText] = useState('')
  const [outcome, setOutcome] = useState('')
  const { write, isBusy, error } = useWrite()

  const takePerson = useFoundPerson(fields)

  async function fill() {
    setOutcome('')
    const found = await parseRecipient(shopId, text.trim())
    takePerson(found)
    if (!place.take(found)) return setOutcome('Місто чи відділення ви вже змінили самі — їх не чіпаю.')
    const unchecked = uncheckedParts(found)
    setOutcome(unchecked ? `Підставив що зміг. Перевір: ${unchecked}.` : 'Готово — перевір і тисни «Виписати ТТН».')
  }

  return (
    <section className="ph-card ph-stack">
      <b>Швидке заповнення</b>
      <p className="ph-hint">Встав ПІБ, телефон, місто, № відділення одним блоком — розберемо самі.</p>
      <TextArea
        aria-label="Швидке заповнення"
        rows={3}
        placeholder={'Іваненко Олена\n+380671234567\nКиїв, відділення 12'}
        value={text}
        onChange={setText}
      />
      <GlassButton isAccent disabled={!text.trim()} isBusy={isBusy} busyLabel="Розбираю…" onClick={() => write(fill)}>
        Розібрати та підставити
      </GlassButton>
      <FlashLine flash={error ? { text: `✗ ${error}`, isOk: false } : outcome ? { text: outcome, isOk: true } : null} />
    </section>
  )
}
