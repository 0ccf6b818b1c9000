/*
 * Lists production orders as cards under a filter by state, with advice above on what to produce.
 * The filter goes to useOrders, which supplies the records, and CardList pages through them. A
 * card opens its order; the toolbar button opens an empty form, while a recommendation opens the
 * same form filled in. Both dialogs come from useOrderDialogs, so this component keeps only the
 * filter itself.
 */
import { ClipboardList, Plus, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Toolbar } from '@/ui_kit/Screen'
import { formatQty, formatUahSign } from '../figures'
import { CardList, costText, Toned } from '../pieces'
import { useOrders, useToProduce } from '../productionData'
import { OrderStatus } from '../statuses'
import type { OrderPrefill } from './NewProductionOrderDialog'
import { useOrderDialogs } from './useOrderDialogs'
import './orders.css'

/**
 * The first of each pair is the value that reaches useOrders, the second its label.
 */
const FILTERS = [
  ['all', 'Усі'],
  ['planned', 'Заплановані'],
  ['done', 'Завершені'],
] as const

export function ProductionOrdersTab() {
  const [filter, setFilter] = useState('all')
  // The filter is also the key of CardList below. Changing it mounts a new list, which starts at
  // page 1 instead of keeping the page chosen under the previous filter.
  const orders = useOrders(filter)
  const { openOrder, openNew, dialog } = useOrderDialogs()
  return (
    <>
      <ReservedPlace name="production:advice">
        <Recommendations onProduce={openNew} />
      </ReservedPlace>
      <Toolbar className="prod-bar">
        <GlassSeg size="sm" ariaLabel="Стан" options={FILTERS} value={filter} onChange={setFilter} />
        <Button icon={Plus} kind="primary" onClick={() => openNew()}>
          Замовлення
        </Button>
      </Toolbar>
      <CardList
        key={filter}
        read={orders}
        icon={ClipboardList}
        empty="Замовлень ще нема."
        emptyHint="Замовлення — це «зробити N штук». Завершиш — сировина спишеться, готове стане на склад."
        cardOf={({ finished_sku, finished_name, status, qty, total_cost, unit_cost }) => ({
          title: (
            <>
              <code>{finished_sku}</code> <OrderStatus status={status} />
            </>
          ),
          text: (
            <>
              {finished_name || 'Готовий товар'} · <b>{qty} шт</b>
            </>
          ),
          figure: costText(total_cost),
          remark: canSeeCosts() && (status === 'done' ? `собів ${formatUahSign(unit_cost)}/од` : 'план'),
        })}
        onOpen={({ id }) => openOrder(id)}
      />
      {dialog}
    </>
  )
}

/**
 * onProduce is openNew, so what is passed to it becomes the initial values of the new order's
 * form.
 */
function Recommendations({ onProduce }: { onProduce: (prefill: OrderPrefill) => void }) {
  const items = useToProduce().data?.items
  // Covers a read that has no data yet as well as an empty list: in both cases the section,
  // heading included, is absent.
  if (!items?.length) return null
  return (
    <section className="prod-advice">
      <h2>
        <TriangleAlert size={14} aria-hidden="true" /> Рекомендовано виробити (мало на складі)
      </h2>
      <ul className="kx-scroll-thin">
        {items.map(({ bom_id, finished_sku, name, current_qty, min_stock, max_producible, recommend_qty }) => {
          // The materials do not reach for the recommended quantity, for example 8 producible of
          // 20 recommended. It changes the tone and adds the remark in brackets.
          const isShort = max_producible < recommend_qty
          // Offers what the materials allow: 20 recommended and 8 producible give 8, and with 30
          // producible it stays 20. If nothing can be made the minimum is 0, and || falls back to
          // the recommended 20, so that the button does not offer 0 pieces. The button's text and
          // the prefill use this same number.
          const qty = Math.min(recommend_qty, max_producible) || recommend_qty
          return (
            <li key={bom_id} className="kx-card">
              <b>{name || finished_sku}</b>
              <span className="prod-quiet">
                на складі {formatQty(current_qty)} / мін {formatQty(min_stock)}
              </span>
              <Toned tone={isShort ? 'warning' : 'positive'}>
                можна зробити {max_producible}
                {isShort && ' (мало сировини)'}
              </Toned>
              <Button kind="primary" onClick={() => onProduce({ bom_id, finished_sku, name, qty })}>
                Виробити {qty} шт
              </Button>
            </li>
          )
        })}
      </ul>
    </section>
  )
}
