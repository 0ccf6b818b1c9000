import { ExternalLink, Printer } from 'lucide-react'
import { useEffect, useState } from 'react'
import { sendEvent } from '@/core/events'
import { useIsMobile } from '@/core/useIsMobile'
import { CHANNELS } from '@/core/vocab/channels'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GradientSpinner } from '@/ui_kit/spinners'
import { carrierChoice, rozetkaDelivery } from '../carrierChoice'
import type { CarrierPartProps, RozetkaCarrier } from '../carrierParts'
import { useWaybillAttempt } from '../form/useWaybillAttempt'
import { makeOneWaybill } from '../oneWaybill'
import { useRzdProgress } from '../rzdData'
import { clearRzdProblem, isPending } from '../rzdProgress'
import { UnpaidNote } from '../UnpaidNote'
import { requestNpWaybillByRozetka } from '../waybillData'
import { knownNumber } from './form'
import { printRzdLabel } from './printRzdLabel'
import '../waybills.css'
import './rozetka.css'

type Props = CarrierPartProps & { carrier?: RozetkaCarrier }

/** Orders that travel with Rozetka Delivery, or whose parcels Rozetka sends with somebody else. */
export default function RozetkaDeliveryBlock(props: Props) {
  const { order } = props
  const number = knownNumber(order)
  if (number) return <KnownWaybill number={number} shopId={order.shop_id} />
  if (order.marketplace === 'prom') return <PromCabinet order={order} />
  if (order.marketplace !== 'rozetka') return null
  return carrierChoice(order) === 'nova_poshta_by_rozetka' ? (
    <NovaPoshtaByRozetka {...props} />
  ) : (
    <AskForWaybill {...props} />
  )
}

function KnownWaybill({ number, shopId }: { number: string; shopId: number | null }) {
  const [problem, setProblem] = useState('')
  return (
    <div className="wb-panel">
      <div className="rzd-box" data-good>
        <span>
          <small>ROZETKA Delivery</small>
          <b className="kx-mono">{number}</b>
        </span>
        <Button
          icon={Printer}
          onClick={() => {
            setProblem('')
            printRzdLabel(number, shopId, { title: 'накладна', name: `rz-delivery-${Date.now()}.pdf` }, setProblem)
          }}
        >
          Друк наклейки
        </Button>
      </div>
      <ErrorNote>{problem}</ErrorNote>
    </div>
  )
}

function PromCabinet({ order }: Pick<Props, 'order'>) {
  const isPhone = useIsMobile()
  return (
    <div className="rzd-box" title="Prom приймає лише ЕН створені в їх кабінеті (зовнішні заборонені)">
      <span>
        <small>ROZETKA Delivery</small>
        {isPhone ? 'ЕН створюється у Prom-кабінеті' : 'Створи ЕН у Prom-кабінеті (Prom приймає тільки внутрішні)'}
      </span>
      <ButtonLink
        icon={ExternalLink}
        href={`${CHANNELS.prom.cabinet}/cms/order/edit/${encodeURIComponent(order.order_id || order.id)}`}
        target="_blank"
        rel="noreferrer"
      >
        {isPhone ? 'Prom' : 'Відкрити у Prom'}
      </ButtonLink>
    </div>
  )
}

function NovaPoshtaByRozetka({ order }: Props) {
  const { isMaking, problem, attempt } = useWaybillAttempt(order)
  const handleCreate = () =>
    attempt(async () => {
      const made = await makeOneWaybill(order, (meant) =>
        requestNpWaybillByRozetka(meant).then((answer) => answer ?? {}),
      )
      if (made?.rozetka_push_warning) window.alert(made.rozetka_push_warning)
    })
  return (
    <div className="wb-panel">
      <UnpaidNote order={order} />
      <Button kind="primary" className="wb-create" isBusy={isMaking} busyLabel="Створюю…" onClick={handleCreate}>
        Створити ТТН Нової Пошти
      </Button>
      <p className="kx-hint">Доставка: {rozetkaDelivery(order).name || 'Нова Пошта'}</p>
      <ErrorNote>{problem}</ErrorNote>
    </div>
  )
}

function AskForWaybill({ order, carrier = 1 }: Props) {
  const progress = useRzdProgress(order.id)
  const delivery = rozetkaDelivery(order)
  useEffect(() => () => clearRzdProblem(order.id), [order.id])
  function openForm() {
    clearRzdProblem(order.id)
    sendEvent('waybill-form', { orderId: order.id, form: carrier === 4 ? 'meest_by_rozetka' : 'rozetka_delivery' })
  }
  const isWaiting = progress?.phase === 'submitting' || progress?.phase === 'waiting'
  return (
    <div className="wb-panel">
      {isWaiting || progress?.phase === 'accepted' ? (
        <button type="button" className="rzd-box" onClick={openForm}>
          {isWaiting && <GradientSpinner size="sm" />}
          <span>
            <b>{isWaiting ? 'Розетка готує номер ТТН…' : 'Заявку прийнято'}</b>
            {!isWaiting && <small>Номер ТТН з'явиться в картці замовлення через 1-5 хвилин.</small>}
          </span>
        </button>
      ) : (
        <Button kind="primary" className="wb-create" data-dim={isPending(progress) || undefined} onClick={openForm}>
          Створити ТТН {carrier === 4 ? 'Meest' : 'ROZETKA Delivery'}
        </Button>
      )}
      {delivery.isKnown && !delivery.isRozetka && <p className="kx-hint">Доставка: {delivery.name || '—'}</p>}
      <ErrorNote>{progress?.phase === 'failed' ? progress.problem : ''}</ErrorNote>
    </div>
  )
}
