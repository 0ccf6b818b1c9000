/*
 * Asks the dropper for his Nova Poshta key and his usual city and branch, and saves them for his
 * token. Key and place live in this card until the submit; saveDropSender posts them and then
 * rereads the page data.
 */
import { type FormEvent, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { shownAddress } from '@/core/outside'
import { useUnsavedText } from '@/core/typedText'
import { CARRIERS } from '@/core/vocab/carriers'
import { PLAIN_FAILURE } from '../dropper'
import { saveDropSender } from './dropData'
import { NO_PLACE } from './orderDraft'
import { PlaceFields } from './PlaceFields'
import { DropInput } from './pieces'

/** The dropper's own Nova Poshta key, and where he sends from. */
export function SenderCard({ token }: { token: string }) {
  const [key, setKey] = useState('')
  // Names typed without a pick have an empty ref, so the submit button stays disabled until a
  // branch is really picked.
  const [place, setPlace] = useState(NO_PLACE)
  // No error is taken from useWrite, because handleSubmit deals with failures itself.
  const { write, isBusy } = useWrite()

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // Only the refs are sent, not the names. A branch ref implies a city ref: the branch field is
    // disabled without a city, and another city clears the branch.
    const sender = { np_api_key: key, sender_city_ref: place.city.ref, sender_warehouse_ref: place.branch.ref }
    // The catch sits inside the write, so a failure ends in the alert and does not reach useWrite.
    // The fields keep what was typed for another try.
    void write(() => saveDropSender(token, sender).catch((problem) => alert(errorText(problem, PLAIN_FAILURE))))
  }

  return (
    <form ref={useUnsavedText()} className="dp-card dp-stack" aria-label="Ключ Нової Пошти" onSubmit={handleSubmit}>
      <h2>
        <span className="dp-pill dp-pill-warn">!</span> Підключи свій ключ Нової Пошти
      </h2>
      <p className="dp-muted">
        Ключ потрібен щоб оформлювати ТТН прямо з цієї сторінки. Він твій особистий — навіть без ФОП, будь-яка людина
        може отримати безкоштовний API-ключ:
      </p>
      <ol>
        <li>
          Зайди на{' '}
          <a className="dp-link" href={CARRIERS.nova_poshta.cabinet} target="_blank" rel="noopener noreferrer">
            {shownAddress(CARRIERS.nova_poshta.cabinet)}
          </a>{' '}
          і увійди (або зареєструйся за номером телефону)
        </li>
        <li>Відкрий «Налаштування» → вкладка «API»</li>
        <li>Натисни «Створити ключ» — з'явиться рядок з цифрами й літерами</li>
        <li>Скопіюй його і встав у поле нижче</li>
      </ol>
      <DropInput placeholder="Встав свій NP API-ключ сюди" spellCheck={false} value={key} onChange={setKey} />
      <p className="dp-muted">
        Звідки будеш відправляти (звичайне твоє місто й відділення — не обов'язково саме звідти поїде посилка, це лише
        для оформлення ТТН):
      </p>
      <PlaceFields token={token} place={place} onChange={setPlace} />
      <button type="submit" className="dp-btn dp-btn-primary" disabled={isBusy || !key || !place.branch.ref}>
        {isBusy ? 'Зберігаю…' : 'Зберегти'}
      </button>
    </form>
  )
}
