import { Landmark } from 'lucide-react'
import { useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import type { ShopRecord } from '@/core/shop'
import { saveShopFields } from '@/shops/shopsData'
import { FormDialog } from '@/ui_kit/FormDialog'
import { receiverProblem, typedReceiver } from '../paymentLink'
import { ReceiverFields } from './ReceiverFields'
import './links.css'

const NO_RIGHT = 'Немає права змінювати налаштування ФОПа — попросіть власника акаунта'

interface Props {
  shop: ShopRecord
  onClose: () => void
  /** Gets the shop as it is now. */
  onDone?: (shop: ShopRecord) => void
}
export default function ShopRequisitesDialog({ shop, onClose, onDone }: Props) {
  const [typed, setTyped] = useState({ name: shop.legal_name ?? '', code: shop.edrpou ?? '', iban: shop.iban ?? '' })
  const { write, error, failure, setError } = useWrite()

  async function save() {
    const receiver = typedReceiver(typed)
    const problem = receiverProblem(receiver, 'Впишіть ПІБ або назву ФОП — так покупець побачить отримувача')
    if (problem) return setError(problem)
    const saved = { legal_name: receiver.receiver_name, edrpou: receiver.receiver_code, iban: receiver.receiver_iban }
    if (await write(() => saveShopFields(shop.id, saved))) onDone?.({ ...shop, ...saved, has_requisites: true })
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
      onSubmit={save}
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
