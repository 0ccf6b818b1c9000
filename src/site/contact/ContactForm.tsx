/*
 * Collects a visitor's contacts and sends them as one request. All fields live in one object, and
 * bind ties each input to its key there. Submitting goes through isAnswerable, then through write,
 * which supplies the busy flag and the error shown. Only a successful write empties the form and
 * puts the thanks where the button was.
 */
import { ArrowRight } from 'lucide-react'
import { type ChangeEvent, type FormEvent, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useUnsavedText } from '@/core/typedText'
import type { ContactRequest } from '../siteContract'
import { isAnswerable, sendContactRequest } from './contactData'

const EMPTY: ContactRequest = { name: '', email: '', phone: '', message: '' }

export function ContactForm() {
  const [values, setValues] = useState(EMPTY)
  const [isDone, setDone] = useState(false)
  const { write, isBusy, error } = useWrite()

  // The name is both the input's name and the key in values, so a new field needs its key in
  // ContactRequest and in EMPTY.
  const bind = (name: keyof ContactRequest) => ({
    name,
    value: values[name],
    // What is typed while the request is on its way would be emptied with the rest, unsent.
    readOnly: isBusy,
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      setValues({ ...values, [name]: target.value }),
  })
  async function handleSubmit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    // The required attribute accepts a name made of blanks, and nothing in the inputs demands a
    // phone or e-mail, so the values are checked again here. Once a request has gone through,
    // isDone stops a second one.
    if (isDone || !isAnswerable(values)) return
    // A failed write ends here with the typed values still in place, so the visitor can try again
    // without retyping.
    if (!(await write(() => sendContactRequest(values)))) return
    setDone(true)
    setValues(EMPTY)
  }
  return (
    <form ref={useUnsavedText()} className="site-card contact-form" data-roomy onSubmit={handleSubmit}>
      <h3>Залиште контакти — передзвонимо чи напишемо</h3>
      <label>
        Імʼя
        <input {...bind('name')} required maxLength={200} autoComplete="name" placeholder="Як до вас звертатись" />
      </label>
      <div className="site-grid">
        <label>
          Телефон
          <input {...bind('phone')} type="tel" maxLength={50} autoComplete="tel" placeholder="+380" />
        </label>
        <label>
          E-mail
          <input {...bind('email')} type="email" maxLength={200} autoComplete="email" placeholder="name@example.com" />
        </label>
      </div>
      <label>
        Повідомлення
        <textarea
          {...bind('message')}
          maxLength={5000}
          placeholder="Напр.: продаю на Prom і Розетці, ~50 замовлень на день, хочу автоматичні накладні"
        />
      </label>
      {isDone ? (
        <p className="contact-thanks" role="status">
          Дякуємо! Ми звʼяжемось з вами.
        </p>
      ) : (
        <button type="submit" className="site-button" disabled={isBusy}>
          {isBusy ? 'Надсилаю…' : 'Відправити'}
          {!isBusy && <ArrowRight size={17} />}
        </button>
      )}
      {error && (
        <p className="contact-error" role="alert">
          Не вдалось надіслати. Спробуйте ще раз або напишіть у Телеграм.
        </p>
      )}
      <p className="site-dim">Достатньо імені й телефону чи пошти</p>
    </form>
  )
}
