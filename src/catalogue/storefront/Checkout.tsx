import { type FormEvent, useState } from 'react'
import { isRefusal, isUnanswered, isUnclear } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { withOneCode } from '@/core/phoneEntry'
import { safeHref } from '@/core/safeLink'
import { writeSession } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import type { PublicStorefront, StorefrontItem } from '../storefront'
import { CheckoutShortcut } from './CheckoutShortcut'
import { type Cart, cartCount, cartItems, cartTotal, isPriceChanged } from './cart'
import { sendStorefrontOrder } from './storefrontData'

const MAY_EXIST_TEXT =
  'Відповідь не надійшла, але замовлення могло дійти до продавця. Зачекайте на його дзвінок, перш ніж замовляти ще раз.'

const SEND_AGAIN_TEXT = 'Відповідь не надійшла. Натисніть «Замовити» ще раз — замовлення не подвоїться.'

const NEW_PRICE_TEXT = 'Ціна щойно змінилася. Якщо нова вам підходить, замовте ще раз.'

/** A browser that goes back may show this page as it was left: with a button that is busy for ever. */
function leaveFor(payPage: string) {
  addEventListener('pageshow', ({ persisted }) => persisted && location.reload())
  location.assign(payPage)
}

interface Props {
  slug: string
  cart: Cart
  items: readonly StorefrontItem[]
  knowsForms: boolean
  reread: () => Promise<PublicStorefront | undefined>
  onAccepted: () => void
  onRefused: () => void
}

/** Stays mounted under an empty cart: what the buyer has typed is kept for the next goods. */
export function Checkout({ slug, cart, items, knowsForms, reread, onAccepted, onRefused }: Props) {
  const [form_key] = useState(() => crypto.getRandomValues(new Uint32Array(4)).join('-'))
  const [name, setName] = useState('')
  const [phone, setPhone] = useState('+380')
  const [address, setAddress] = useState('')
  const { write, isBusy, error, failure, setError } = useWrite({ staysBusy: true, otherwise: 'Помилка' })
  const unansweredText = knowsForms ? SEND_AGAIN_TEXT : MAY_EXIST_TEXT
  const problem = isUnanswered(failure) || isUnclear(failure) ? unansweredText : error

  async function order() {
    const now = await reread().catch(() => undefined)
    if (now && isPriceChanged(cart, items, now.items)) throw new Error(NEW_PRICE_TEXT)
    const customer = { first_name: name.trim(), phone: phone.trim() }
    try {
      const filled = { form_key, customer, address: address.trim(), items: cartItems(cart) }
      const { pay_url } = await sendStorefrontOrder(slug, filled)
      const payPage = safeHref(pay_url)
      if (!payPage) return onAccepted()
      writeSession(`kx_shop_pay:${slug}`, payPage)
      leaveFor(payPage)
    } catch (refusal) {
      if (isRefusal(refusal) && !isUnanswered(refusal)) onRefused()
      throw refusal
    }
  }

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (cartCount(cart) === 0) return setError('Оберіть товари')
    if (!phone.trim()) return setError('Вкажіть телефон')
    void write(order)
  }

  const note = problem && (
    <p className="sf-problem" role="alert">
      {problem}
    </p>
  )
  // The last line may have left the cart because it was refused: the buyer still has to learn why.
  if (cartCount(cart) === 0) return failure ? <div className="sf-checkout">{note}</div> : null
  const total = cartTotal(cart, items)
  return (
    <form className="sf-checkout" aria-label="Оформлення" onSubmit={handleSubmit} onKeyDown={enterGoesOn}>
      <h2>Оформлення</h2>
      <BuyerField label="Імʼя та прізвище" autoComplete="name" value={name} onChange={setName} />
      <BuyerField
        label="Телефон *"
        type="tel"
        autoComplete="tel"
        value={phone}
        onChange={(typed) => setPhone(withOneCode(typed))}
      />
      <BuyerField label="Місто, відділення Нової Пошти" value={address} onChange={setAddress} />
      {note}
      <Button type="submit" size="lg" kind="primary" isBusy={isBusy} busyLabel="Відправка…">
        {`Замовити · ${formatUah(total, { digits: 'exact' })}`}
      </Button>
      <CheckoutShortcut total={total} />
    </form>
  )
}

interface BuyerFieldProps {
  label: string
  type?: string
  autoComplete?: string
  value: string
  onChange: (text: string) => void
}
const BuyerField = ({ label, onChange, ...input }: BuyerFieldProps) => (
  <input
    {...input}
    className="lg-input"
    placeholder={label}
    aria-label={label}
    onChange={({ target }) => onChange(target.value)}
  />
)
