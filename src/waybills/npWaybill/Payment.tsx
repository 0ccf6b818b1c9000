import { isCashOnDelivery } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import { SegField } from '@/ui_kit/SegField'
import { paidBefore, restText } from '../cashOnDelivery'
import { CollectedField } from '../form/CollectedField'
import type { FormPartProps } from './NpWaybillDialog'

/** Who pays for the delivery, and what the carrier has to collect for the goods. */
export function Payment({ form, change, order }: FormPartProps & { order: OrderDetail }) {
  const { payer, payment, isFirm } = form
  const isCollected = isCashOnDelivery(order.payment_option_name)
  const usual =
    paidBefore(order) > 0 ? restText(order) : 'Замовлення з оплатою при отриманні — встановлено суму замовлення'
  return (
    <>
      <SegField
        label="Платник доставки"
        options={[
          ['Sender', 'Відправник'],
          ['Recipient', 'Одержувач'],
        ]}
        value={payer}
        onChange={(one) => change({ payer: one })}
      />
      {isFirm && (
        <SegField
          label="Форма оплати доставки"
          options={[
            ['Cash', 'Готівка'],
            ['NonCash', 'Безготівка'],
          ]}
          value={payment}
          onChange={(one) => change({ payment: one })}
        >
          {payment === 'NonCash' && (
            <p className="kx-hint">
              {payer === 'Recipient'
                ? 'Нова Пошта виставить рахунок організації-одержувачу. Потрібен її договір з Новою Поштою на безготівку — інакше НП відмовить.'
                : 'Доставку оплатите ви за своїм договором з Новою Поштою на безготівку.'}
            </p>
          )}
        </SegField>
      )}
      <CollectedField
        order={order}
        label="Накладений платіж (післяплата)"
        placeholder="порожньо = без післяплати"
        form={form}
        change={change}
        note={isCollected ? usual : null}
      />
    </>
  )
}
