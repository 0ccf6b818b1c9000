import { Route } from 'lucide-react'
import { useId, useState } from 'react'
import { readOnce } from '@/core/api/requests'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canSeePage } from '@/core/rights'
import { useShops } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { useLastKnown } from '@/core/useLastKnown'
import { isNamed } from '@/core/vocab/carriers'
import { type InvoiceRecord, isB2b, isSettled } from '@/payments/invoice'
import '@/payments/paymentsContract'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { openList } from '@/ui_kit/openList'
import { fulfillingShopId, type OrderDetail } from '../order'
import { saveFulfillShop } from '../orderWrites'
import { shopName } from './fopRules'
import './fop.css'

const fopRulesDialog = loadable(() => import('./FopRulesDialog'))

const LOCKED = 'Уже є ТТН або чек: спершу приберіть ТТН. Після чека ФОП не змінюється, доки не створено чек повернення.'

/** By that one the firm would pay the former ФОП. */
async function tellOfInvoice({ order_id, marketplace }: OrderDetail) {
  if (!canSeePage('invoices')) return
  const { items } = await readOnce('/api/invoices')
  const isOfOrder = (one: InvoiceRecord) => one.order_id === order_id && one.order_marketplace === marketplace
  if (items.some((one) => isB2b(one) && !isSettled(one) && isOfOrder(one)))
    showToast({
      ok: false,
      title: 'Фірма вже має рахунок за це замовлення',
      text: 'Якщо він від іншого ФОПа, надішліть їй новий.',
      ms: 10_000,
    })
}

/** Which ФОП ships the order and issues its receipt. */
export default function FulfillShopSelect({ order }: { order: OrderDetail }) {
  const { shops: known } = useShops()
  const count = Number(useLastKnown('shops', known?.length))
  const { isBusy, failure, write } = useWrite()
  const [hasRules, setRules] = useState(false)
  const id = useId()
  if (!order.id || count < 2) return null
  const shops = known ?? []
  const isLocked = Boolean(order.ttn || order.fiscal?.fiscal_code || order.fiscal?.receipt_id)
  const chosenId = fulfillingShopId(order)
  async function choose(shopId: number) {
    if (await write(() => saveFulfillShop(order.id, shopId))) void tellOfInvoice(order).catch(() => {})
  }
  const isByRozetka = order.marketplace === 'rozetka' && isNamed('rozetka_delivery', order.delivery_provider ?? '')

  return (
    <div className="ofop">
      <div className="ofop-row">
        <label className="lg-label lg-label--soft" htmlFor={id}>
          ТТН і чек від ФОПа
        </label>
        <span title={isLocked ? LOCKED : undefined}>
          <select
            id={id}
            className="kx-input"
            value={chosenId}
            disabled={isLocked || isBusy || !known}
            onKeyDown={openList}
            onChange={({ target }) => choose(Number(target.value))}
          >
            {shops.map((shop) => (
              <option key={shop.id} value={shop.id}>
                {shortFop(shop.name)}
                {shop.id === order.shop_id && ' (ФОП замовлення)'}
              </option>
            ))}
            {/* A ФОП that this person may not see; without it the first one would look chosen. */}
            {!shops.some((shop) => shop.id === chosenId) && (
              <option value={chosenId}>{known ? shortFop(shopName(chosenId, shops)) : '…'}</option>
            )}
          </select>
        </span>
        <Button
          icon={Route}
          title="Правила вибору ФОПа"
          aria-label="Правила вибору ФОПа"
          aria-haspopup="dialog"
          onClick={() => setRules(true)}
        ></Button>
      </div>
      {order.fulfill_shop_id && !order.fulfill_manual && <small>Обрано за правилом</small>}
      {isByRozetka && (
        <small>ROZETKA Delivery виписується лише від ФОПа кабінету Розетки; вибір діє на Нову Пошту й чек.</small>
      )}
      <ErrorNote error={failure} />
      <LazyDialog part={fopRulesDialog} open={hasRules} shops={shops} onClose={() => setRules(false)} />
    </div>
  )
}
