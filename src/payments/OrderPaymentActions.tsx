import { QrCode, Wallet } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { type ShopRecord, useShops } from '@/core/shop'
import { isMarketplace } from '@/core/vocab/channels'
import { isCashOnDelivery } from '@/core/vocab/payments'
import { moneyBackText } from '@/orders/moneyBack'
import type { OrderDetail } from '@/orders/order'
import { owes } from '@/orders/owes'
import { openRequisites } from '@/shops/openShops'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SettingsLink } from '@/ui_kit/SettingsLink'
import { CardLinkButton, CardLinkOutcome, PaidMark, RequisitesButtons } from './order/MoneyButtons'
import { useOrderMoney } from './order/useOrderMoney'
import { mayNotePrepaid } from './prepayment'
import './order/order.css'

const ShopRequisitesDialog = loadable(() => import('./links/ShopRequisitesDialog'))
const PrepaymentDialog = loadable(() => import('./order/PrepaymentDialog'))
const IbanQrDialog = loadable(() => import('./links/IbanQrDialog'))

/** Of an own order nobody else tells the money, nor that it was given back, also where a shop takes none but cash. */
const hasMark = (order: OrderDetail, shop: ShopRecord) =>
  !isMarketplace(order.marketplace) || shop.has_requisites || (owes(order).isPaid && moneyBackText(order) !== null)

/** The money of an order goes to its own shop, whichever ФОП ships it. */
export default function OrderPaymentActions({ order }: { order: OrderDetail }) {
  const shop = useShops().shops?.find(({ id }) => id === order.shop_id)
  if (!shop) return null
  if (hasMark(order, shop) || shop.has_acquire) return <MoneyActions key={order.id} order={order} shop={shop} />
  const method = order.payment_option_name
  if (owes(order).askable === 0 || !method || isCashOnDelivery(method)) return null
  return (
    <p className="kx-hint">
      Щоб надіслати покупцю рахунок, вкажіть реквізити ФОПа{shop.has_mono ? '.' : ' або підключіть Monobank'}{' '}
      <SettingsLink onClick={() => openRequisites(shop.id)}>Вказати реквізити</SettingsLink>
    </p>
  )
}

function MoneyActions({ order, shop }: { order: OrderDetail; shop: ShopRecord }) {
  const money = useOrderMoney(order)
  const isAskable = owes(order).askable > 0
  const [isNotingPrepaid, setNotingPrepaid] = useState(false)
  const [isAskingRequisites, setAskingRequisites] = useState(false)
  /** The shop with the requisites that were just saved, while its QR is shown. */
  const [shopOfQr, setShopOfQr] = useState<ShopRecord | null>(null)

  function showQr(saved: ShopRecord) {
    setAskingRequisites(false)
    setShopOfQr(saved)
  }
  return (
    <div className="opay">
      {(hasMark(order, shop) || isAskable) && (
        <div className="opay-row">
          <span>Оплата</span>
          <div className="opay-buttons">
            {hasMark(order, shop) && <PaidMark order={order} money={money} />}
            {mayNotePrepaid(order) && canDo('order_status') && (
              <Button
                icon={Wallet}
                title="Покупець сплатив частину наперед: запишіть її, і посилка візьме лише решту"
                onClick={() => setNotingPrepaid(true)}
              >
                Передоплата
              </Button>
            )}
            {isAskable && shop.has_acquire && <CardLinkButton money={money} />}
            {isAskable && !(shop.has_requisites && shop.iban && shop.edrpou) && (
              <Button
                icon={QrCode}
                title="Покупець платить зі свого банку прямо на ваш ФОП, без комісії: QR або посилання з сумою. Реквізити вписуються один раз."
                onClick={() => setAskingRequisites(true)}
              >
                QR на ваш ФОП
              </Button>
            )}
          </div>
        </div>
      )}
      {isAskable && shop.has_requisites && (
        <div className="opay-row">
          <span>
            Реквізити
            <br />
            ФОП у
          </span>
          <div className="opay-buttons">
            <RequisitesButtons money={money} />
          </div>
        </div>
      )}
      {money.done && (
        <p ref={bringIntoView} className="opay-said" role="status">
          {money.done}
        </p>
      )}
      <ErrorNote error={money.error} />
      {money.link && <CardLinkOutcome link={money.link} />}
      <ErrorNote error={money.linkError} />

      {isAskingRequisites && (
        <LazyPart
          part={ShopRequisitesDialog}
          shop={shop}
          order={order}
          onDone={showQr}
          onClose={() => setAskingRequisites(false)}
        />
      )}
      {isNotingPrepaid && <LazyPart part={PrepaymentDialog} order={order} onClose={() => setNotingPrepaid(false)} />}
      {shopOfQr && <LazyPart part={IbanQrDialog} shop={shopOfQr} order={order} onClose={() => setShopOfQr(null)} />}
    </div>
  )
}
