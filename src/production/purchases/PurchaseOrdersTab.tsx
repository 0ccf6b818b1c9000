/*
 * Lists purchase orders by state and opens them. The chosen filter goes into the query that loads
 * the list, and a single state value decides whether the dialog for a new order or that of an
 * existing one is shown. Once an order has been created, its own dialog opens in place of the
 * creation form.
 */
import { Plus, ShoppingCart } from 'lucide-react'
import { useState } from 'react'
import { canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Pill } from '@/ui_kit/Pill'
import { Toolbar } from '@/ui_kit/Screen'
import { formatUahSign } from '../figures'
import { CardList, costText, Toned } from '../pieces'
import type { Made } from '../productionContract'
import { usePurchases } from '../productionData'
import type { PurchaseOrderRecord } from '../records'
import { PurchaseStatus } from '../statuses'
import { NewPurchaseOrderDialog } from './NewPurchaseOrderDialog'
import { PurchaseOrderDialog } from './PurchaseOrderDialog'

/**
 * The first of each pair is the value passed to usePurchases, the second its label. The initial
 * filter must be one of these values.
 */
const FILTERS = [
  ['all', 'Усі'],
  ['open', 'Очікують'],
  ['partial', 'Частково'],
  ['received', 'Прийнято'],
] as const

export function PurchaseOrdersTab() {
  const [filter, setFilter] = useState('all')
  const [opened, setOpened] = useState<number | 'new' | null>(null)
  const purchases = usePurchases(filter)
  // Serves both a click on a card and a newly created order. If the result of creation carries no
  // id, the state becomes null and the dialog just closes.
  const open = ({ id }: Made) => setOpened(id ?? null)
  const close = () => setOpened(null)
  // The list is keyed by the filter, so React mounts it anew when the filter changes and no state
  // inside it passes from one filter to the next.
  return (
    <>
      <Toolbar className="prod-bar">
        <GlassSeg size="sm" ariaLabel="Стан" options={FILTERS} value={filter} onChange={setFilter} />
        <Button icon={Plus} kind="primary" onClick={() => setOpened('new')}>
          Закупка
        </Button>
      </Toolbar>
      <CardList
        key={filter}
        read={purchases}
        icon={ShoppingCart}
        empty="Закупівель ще нема."
        emptyHint="Замов сировину у постачальника, прийми — вона стане на склад з урахуванням доставки в собівартості."
        cardOf={purchaseCard}
        onOpen={open}
      />
      {opened === 'new' && <NewPurchaseOrderDialog onCreated={open} onClose={close} />}
      {typeof opened === 'number' && <PurchaseOrderDialog purchaseId={opened} onClose={close} />}
    </>
  )
}

/**
 * The pills about payment show to everybody, but the sum of the debt only to those who may see
 * costs.
 */
function purchaseCard({ id, status, supplier_name, items, total_cost, debt }: PurchaseOrderRecord) {
  const isOwed = status !== 'canceled' && debt > 0
  // Not simply the opposite of isOwed. An order with a total of 0 and no debt gets neither pill,
  // as there was nothing to pay, and a canceled one gets neither as well. A total of 800 with a
  // debt of 0 is paid, with a debt of 200 it is owed.
  const isPaid = status !== 'canceled' && debt <= 0 && total_cost > 0
  return {
    title: (
      <>
        <code>#{id}</code> <PurchaseStatus status={status} /> {isOwed && <Pill tone="warning">не оплачено</Pill>}
        {isPaid && <Pill tone="positive">оплачено</Pill>}
      </>
    ),
    text: `${supplier_name ?? 'Без постачальника'} · ${items.length} поз.`,
    figure: costText(total_cost),
    remark: isOwed && canSeeCosts() && <Toned tone="warning">борг {formatUahSign(debt)}</Toned>,
  }
}
