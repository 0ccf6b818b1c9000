import { Landmark } from 'lucide-react'
import { useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import type { ShopRecord } from '@/core/shop'
import type { OrderDetail } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { checkMoney } from '@/orders/seenOrder'
import { readShop, saveShopFields, shopPart } from '@/shops/shopsData'
import { FormDialog } from '@/ui_kit/FormDialog'
import { saveForm } from '@/ui_kit/saveForm'
import { receiverProblem, typedReceiver } from '../paymentLink'
import { ReceiverFields, type TypedReceiver } from './ReceiverFields'
import './links.css'

const NO_RIGHT = 'Немає права змінювати налаштування ФОПа — попросіть власника акаунта'

const NAMES = { legal_name: 'ПІБ або назва ФОП', edrpou: 'ЄДРПОУ або РНОКПП (ІПН)', iban: 'IBAN' }
const textsOf = ({ legal_name, edrpou, iban }: ShopRecord): TypedReceiver => ({
  name: legal_name ?? '',
  code: edrpou ?? '',
  iban: iban ?? '',
})
function fieldsOf(typed: TypedReceiver) {
  const { receiver_name, receiver_code, receiver_iban } = typedReceiver(typed)
  return { legal_name: receiver_name, edrpou: receiver_code, iban: receiver_iban }
}

interface Props {
  shop: ShopRecord
  /** Its QR comes next. */
  order: OrderDetail
  onClose: () => void
  /** Gets the shop as it is now. */
  onDone?: (shop: ShopRecord) => void
}
export default function ShopRequisitesDialog({ shop, order, onClose, onDone }: Props) {
  const [opened] = useState(() => textsOf(shop))
  const [typed, setTyped] = useState(opened)
  const { write, error, failure, setError } = useWrite()

  async function save() {
    await checkMoney(order, rereadOrder)
    const record = shopPart('receiver', shop.id, (now) => fieldsOf(textsOf(now)))
    const form = { opened: fieldsOf(opened), typed: fieldsOf(typed), names: NAMES }
    await saveForm(record, form, (whole) => saveShopFields(shop.id, whole))
    return readShop(shop.id, (now) => now)
  }
  async function handleSubmit() {
    const problem = receiverProblem(
      typedReceiver(typed),
      'Впишіть ПІБ або назву ФОП — так покупець побачить отримувача',
    )
    if (problem) return setError(problem)
    await write(save, { onDone: (saved) => saved && onDone?.(saved) })
  }
  return (
    <FormDialog
      icon={Landmark}
      title="Оплата на ваш ФОП"
      subtitle="Вписуєте реквізити один раз"
      maxWidth={420}
      zIndex={1500}
      submitLabel="Зберегти і показати QR"
      cancelLabel={null}
      error={isRefusal(failure) && failure.status === 403 ? NO_RIGHT : error}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <p className="link-words">
        Покупець сканує QR або відкриває посилання — його банк сам підставляє отримувача, суму й призначення. Гроші
        йдуть прямо на ваш рахунок, без комісії. Коли оплата прийде на Monobank чи NovaPay, замовлення саме стане
        «Оплачено».
      </p>
      <ReceiverFields nameLabel="ПІБ або назва ФОП" value={typed} onChange={setTyped} />
      <p className="kx-hint">Змінити потім: Налаштування → ФОПи → «Редагувати» → «Реквізити для оплати».</p>
    </FormDialog>
  )
}
