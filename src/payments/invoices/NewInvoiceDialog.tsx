import { CreditCard } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { type ShopRecord, startingShop, useShops } from '@/core/shop'
import { useIsGone } from '@/core/useIsGone'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Dialog } from '@/ui_kit/Dialog'
import { FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { ShopCardLink } from '@/ui_kit/ShopCardLink'
import { ShopField } from '@/ui_kit/ShopField'
import type { InvoiceRecord, NewCardInvoice } from '../invoice'
import { NoSaleNote } from '../NoSaleNote'
import { useMadeOnce } from '../useMadeOnce'
import { newCardInvoice, refreshInvoices, tellIfInvoiceHidden } from './invoiceData'

const HEADER = { icon: CreditCard, title: 'Новий рахунок', subtitle: 'Оплата через Monobank Acquiring', maxWidth: 560 }
const TERMS = [
  ['1', '1 година'],
  ['6', '6 годин'],
  ['24', '24 години'],
  ['48', '2 дні'],
  ['72', '3 дні (максимум)'],
] as const

interface Props {
  onCreated: (invoice: InvoiceRecord) => void
  onClose: () => void
}
export default function NewInvoiceDialog(props: Props) {
  const { shops, error, mutate } = useShops()
  const acquiring = shops?.filter(({ has_mono_acquire }) => has_mono_acquire)
  if (acquiring?.length) return <InvoiceForm shops={acquiring} {...props} />
  return (
    <Dialog {...HEADER} onClose={props.onClose}>
      <div className="lg-body">
        <Loaded read={{ data: shops, error, mutate }}>
          {() => (
            <Note tone="warning">
              Жоден ФОП не має підключеного Monobank Acquiring. Додай токен у{' '}
              <ShopCardLink focus="acquiring">Налаштування → ФОПи</ShopCardLink>.
            </Note>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}

function InvoiceForm({ shops, onCreated, onClose }: Props & { shops: ShopRecord[] }) {
  const [form, setForm] = useState({ shop: '', amount: '', description: '', name: '', phone: '', hours: '24' })
  const writing = useWrite({ otherwise: byStatus })
  const makeOnce = useMadeOnce<NewCardInvoice>(writing)
  const shop = shops.find(({ id }) => String(id) === form.shop) ?? startingShop(shops)
  const typed = (name: keyof typeof form) => ({
    value: form[name],
    onChange: (text: string) => setForm({ ...form, [name]: text }),
  })

  const isGone = useIsGone()
  async function create() {
    const amount = parseAmount(form.amount) ?? 0
    if (!shop) return writing.setError('Обери ФОП')
    if (amount < 1) return writing.setError('Введи суму від 1 ₴')
    const making = newCardInvoice({
      shop_id: shop.id,
      amount,
      description: form.description.trim() || null,
      customer_name: form.name.trim() || null,
      customer_phone: form.phone.trim() || null,
      validity_hours: Number(form.hours),
    })
    const invoice = await makeOnce(making)
    if (!invoice) return
    void refreshInvoices()
    void tellIfInvoiceHidden(making)
    if (!isGone.current) onCreated(invoice)
  }
  return (
    <FormDialog
      {...HEADER}
      isFinal
      submitLabel="Створити"
      busyLabel="…"
      error={writing.error}
      onSubmit={create}
      onClose={onClose}
    >
      <NoSaleNote />
      <ShopField shops={shops} value={shop?.id} onChange={(id) => setForm({ ...form, shop: String(id) })} />
      <TextField
        label="Сума ₴"
        inputMode="decimal"
        placeholder="1199"
        autoFocus={!NO_AUTO_KEYBOARD}
        {...typed('amount')}
      />
      <TextField label="Призначення" placeholder="Замовлення №…" {...typed('description')} />
      <FieldRow>
        <TextField label="Ім'я клієнта" placeholder="Оксана П." {...typed('name')} />
        <TextField label="Телефон" type="tel" placeholder="380…" {...typed('phone')} />
      </FieldRow>
      <SelectField label="Термін оплати" options={TERMS} {...typed('hours')} />
    </FormDialog>
  )
}
