/*
 * Shows an order's specs and note, each only if it has text, for planned and ended orders alike.
 */
import type { ProductionOrderRecord } from '../records'

export const OrderRemarks = ({ order: { specs, note } }: { order: ProductionOrderRecord }) => (
  <>
    {specs && (
      <section className="prod-box prod-specs">
        <b>Індивідуальне замовлення</b>
        {specs}
      </section>
    )}
    {note && <p className="prod-quiet">{note}</p>}
  </>
)
