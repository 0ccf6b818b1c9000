/*
 * Shows the styles of plain form elements: inputs, selects, a text area and their labels. It uses
 * native elements with class names instead of the kit's field components, and keeps no state.
 */
import { Phone } from 'lucide-react'
import { Section, Show } from './Show'

export default function Fields() {
  // Filled fields use `defaultValue`, which leaves them uncontrolled: they can be typed in without
  // a handler, whereas `value` alone would make them read-only. Fields without visible text beside
  // them are named by `aria-label`, and the last two by the label wrapped around them.
  // `aria-invalid` is set by hand on the unfinished number; nothing here checks what is typed.
  return (
    <Section title="Поля">
      <Show name="lg-input" wide>
        <input className="lg-input" placeholder="Прізвище та ім'я" aria-label="Ім'я" />
        <input className="lg-input" defaultValue="Олена Ковальчук" aria-label="Ім'я" />
        <select className="lg-input" aria-label="Доставка">
          <option>Нова Пошта, відділення</option>
          <option>Укрпошта</option>
        </select>
        <input className="lg-input" type="date" defaultValue="2026-12-26" aria-label="Дата" />
        <input className="lg-input" type="number" defaultValue={1250} aria-label="Сума" />
        <input className="lg-input" disabled defaultValue="Недоступно" aria-label="Недоступно" />
      </Show>
      <Show name="kx-input" wide>
        <input className="kx-input" placeholder="Пошук за номером" aria-label="Пошук" />
        <select className="kx-input" aria-label="Статус">
          <option>Усі статуси</option>
        </select>
      </Show>
      <Show name="textarea" wide>
        <textarea className="lg-input" placeholder="Коментар до замовлення" aria-label="Коментар" />
      </Show>
      <Show name="lg-label" wide>
        <label>
          <span className="lg-label" style={{ marginBottom: 6 }}>
            <Phone size={11} /> Телефон
          </span>
          <input className="lg-input" defaultValue="+380 67 123 45 67" />
        </label>
        <label>
          <span className="lg-label lg-label--soft" style={{ marginBottom: 6 }}>
            Телефон покупця
          </span>
          <input className="lg-input" aria-invalid="true" defaultValue="+380 67" />
        </label>
      </Show>
    </Section>
  )
}
