/*
 * Shows the kit's form parts: a dialog with fields, notes, a city search, a link to copy and its
 * QR code. The section itself only opens and closes the dialog, while the dialog and the city
 * search keep their own state. Saving is imitated by a pause, after which the dialog either
 * reports success or shows an error.
 */
import { PackagePlus } from 'lucide-react'
import { useState } from 'react'
import { Button } from '../Button'
import { CopyField } from '../CopyField'
import { ErrorNote } from '../ErrorNote'
import { FieldRow, TextAreaField, TextField } from '../Field'
import { FormDialog } from '../FormDialog'
import { Note } from '../Note'
import { AmountField, DigitsField } from '../NumberFields'
import { QrCode } from '../QrCode'
import { ChosenItem, SearchPicker } from '../SearchPicker'
import { TagField } from '../TagField'
import { Section, Show } from './Show'

const CITIES = ['Київ', 'Львів', 'Луцьк', 'Одеса']
const LINK = 'https://example.com/pay/7f3k2m'

export default function Forms() {
  // The dialog is mounted only while this is true, so its fields start from their first values at
  // each opening.
  const [isOpen, setOpen] = useState(false)
  return (
    <Section title="Форми">
      <Show name="FormDialog">
        <Button size="lg" onClick={() => setOpen(true)}>
          Прихід товару
        </Button>
        {isOpen && <ArrivalDialog onClose={() => setOpen(false)} />}
      </Show>
      <Show name="ErrorNote, Note" wide>
        <ErrorNote error="Такий артикул уже є." />
        <Note tone="warning">
          <b>Увага.</b> Залишок стане відʼємним.
        </Note>
        <Note tone="positive">
          <b>Готово.</b> Ціни оновлено.
        </Note>
        <Note>Зміни побачать усі магазини.</Note>
      </Show>
      <Show name="SearchPicker" wide>
        <CityPicker />
      </Show>
      <Show name="CopyField" wide>
        <CopyField label="Посилання на оплату" value={LINK} />
      </Show>
      <Show name="QrCode">
        <QrCode text={LINK} label="QR на сторінку оплати" size={120} />
      </Show>
    </Section>
  )
}

function CityPicker() {
  // Starts with a letter, so the list has two cities before anyone types.
  const [text, setText] = useState('Л')
  const [city, setCity] = useState('')
  // Must stay below both hooks, since React needs the same hooks in each render. Clearing the city
  // brings the search back with its text kept.
  if (city) return <ChosenItem label="Місто" name={city} onChange={() => setCity('')} />
  // Case counts here: 'Лу' leaves one city, 'лу' none, and an empty text leaves all four.
  const items = CITIES.filter((name) => name.startsWith(text))
  return (
    <SearchPicker
      label="Місто"
      placeholder="Назва міста"
      text={text}
      onText={setText}
      items={items}
      rowOf={(name) => ({ text: name })}
      onPick={setCity}
      empty="Такого міста немає"
    />
  )
}

const SAVING_MS = 600

/**
 * `isDirty` looks at the number of tags alone. It starts at one, so adding a second tag or
 * removing the first makes the form dirty.
 */
function ArrivalDialog({ onClose }: { onClose: () => void }) {
  const [name, setName] = useState('')
  const [count, setCount] = useState('')
  const [cost, setCost] = useState('')
  const [note, setNote] = useState('')
  const [tags, setTags] = useState(['опт'])
  const [error, setError] = useState('')

  // Gives FormDialog a promise of whether the save went through: true with a name, false without.
  // It doesn't call `onClose` itself.
  async function save() {
    await new Promise((done) => setTimeout(done, SAVING_MS))
    // Also clears the error of an earlier try once there is a name. The name is the one from the
    // render that `save` came from, so typing during the pause doesn't change the outcome.
    setError(name ? '' : 'Вкажіть назву товару.')
    return name !== ''
  }
  return (
    <FormDialog
      icon={PackagePlus}
      title="Прихід товару"
      subtitle="Залишок зросте в усіх магазинах"
      isDirty={tags.length !== 1}
      error={error}
      onSubmit={save}
      onClose={onClose}
    >
      <TextField label="Назва" value={name} onChange={setName} />
      <FieldRow>
        <DigitsField label="Кількість" maxLength={4} value={count} onChange={setCount} />
        <AmountField label="Собівартість" unit="грн" hint="За одиницю" value={cost} onChange={setCost} />
      </FieldRow>
      <TagField tags={tags} onChange={setTags} />
      <TextAreaField label="Нотатка" value={note} onChange={setNote} />
    </FormDialog>
  )
}
