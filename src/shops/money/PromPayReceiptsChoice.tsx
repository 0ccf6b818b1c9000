import { at } from '@/core/api/contract'
import { byStatus } from '@/core/api/failures'
import { readOnce } from '@/core/api/requests'
import { useChoice } from '@/core/api/useChoices'
import { askFirst } from '@/core/askFirst'
import { pluralUk } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { isAwaitingReceipt, isPaidAtProm } from '@/orders/order'
import { RECEIPT_DAYS } from '@/orders/orderListData'
import { sumAndOldest } from '@/payments/receipts'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { ShopCardProps } from '../cards'
import { savePromReceipts } from '../shopsData'

const TITLE = 'Хто пробиває чеки за Пром-оплату й «Оплату частинами»'
const ISSUERS = [
  ['kordyx', 'Kordyx через цю касу'],
  ['prom', 'Сам Prom'],
] as const
type Issuer = (typeof ISSUERS)[number][0]
const EXPLAINED = {
  prom: 'Prom сам пробиває чек на ваш ФОП — лише якщо в кабінеті Prom підключена ваша каса (Маркет Prom → Вчасно.Каса або Checkbox, автоматичний режим). Kordyx другий чек не видає й не показує такі замовлення в «Чекають чек». Якщо каси в Prom немає — замовлення лишаться без чека.',
  kordyx:
    'Чек видає Kordyx через касу вище (автоматизація «Чек одразу, щойно зʼявилась ТТН» або вручну з «Чекають чек»). Якщо ваша каса вже підключена в Маркеті Prom і сама пробиває такі чеки — оберіть «Сам Prom», інакше буде два чеки.',
}

async function readUnreceipted(shopId: number) {
  const query = { marketplace: 'prom', days: RECEIPT_DAYS, status: 'completed', page: 1, page_size: 200 }
  const { items } = await readOnce(at('/api/orders/list', query))
  return items.filter((order) => order.shop_id === shopId && isPaidAtProm(order) && isAwaitingReceipt(order))
}
/** Where the server applies the choice to what was sold before, the seller hears how much that is. */
async function mayChange({ id, prom_receipts_since }: ShopRecord, chosen: Issuer): Promise<boolean> {
  if (prom_receipts_since !== undefined) return true
  const sold = await readUnreceipted(id).catch(() => null)
  if (sold?.length === 0) return true
  const sales = sold && `${sold.length} ${pluralUk(sold.length, 'продаж', 'продажі', 'продажів')}`
  const follows =
    chosen === 'prom'
      ? 'Вони зникнуть із «Чекають чек»: спершу видайте їхні чеки.'
      : 'Вони зʼявляться в «Чекають чек»: якщо Prom уже пробив їхні чеки, других не видавайте.'
  return askFirst({
    title: `Вибір змінить і ${sales ?? 'попередні продажі'} без чека`,
    text: sold ? `${sumAndOldest(sold)} ${follows}` : follows,
    verb: 'Змінити',
  })
}

/** Two receipts for one payment are a fine, none is one too: it is always exactly one of the two. */
export function PromPayReceiptsChoice({ shop, onChanged }: ShopCardProps) {
  const issuer = useChoice<Issuer>(
    `prom-receipts:${shop.id}`,
    shop.prom_pay_receipt_by_prom ? 'prom' : 'kordyx',
    (chosen) => savePromReceipts(shop.id, chosen === 'prom'),
    { otherwise: byStatus },
  )
  return (
    <div className="shop-box">
      <b>{TITLE}</b>
      <GlassSeg
        size="sm"
        ariaLabel={TITLE}
        options={ISSUERS}
        value={issuer.value}
        onChange={async (chosen) =>
          chosen !== issuer.value && (await mayChange(shop, chosen)) && (await issuer.choose(chosen)) && onChanged()
        }
      />
      <p className="shop-hint">{EXPLAINED[issuer.value]}</p>
      <ErrorNote error={issuer.error} />
    </div>
  )
}
