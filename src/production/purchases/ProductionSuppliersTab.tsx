/*
 * Lists the suppliers as cards, with the total debt above them for those who may see costs. One
 * piece of state decides which dialog is open: the editor for a new supplier or the card of an
 * existing one.
 */
import { CircleCheck, Plus, Truck } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Toolbar } from '@/ui_kit/Screen'
import { formatUahSign } from '../figures'
import { CardList, debtTone, Toned } from '../pieces'
import { useSuppliers } from '../productionData'
import { ProductionSupplierCard } from './ProductionSupplierCard'
import { ProductionSupplierEditor } from './ProductionSupplierEditor'

export default function ProductionSuppliersTab() {
  // Null means no dialog, 'new' the empty editor, and a number the card of that supplier. The
  // number is recognised by typeof, not by truthiness, so the two dialogs can never be open
  // together.
  const [opened, setOpened] = useState<number | 'new' | null>(null)
  const suppliers = useSuppliers()
  // The defaults stand in until the list has loaded, which keeps the debt tile hidden instead of
  // showing a false zero. Afterwards the tile appears if there is a supplier or a debt, so a total
  // of 300 shows even with an empty list.
  const { items = [], total_debt = 0 } = suppliers.data ?? {}
  const close = () => setOpened(null)
  return (
    <>
      {canSeeCosts() && (items.length > 0 || total_debt > 0) && (
        <KpiCard
          size="sm"
          label="Всього боргу постачальникам"
          value={<Toned tone={debtTone(total_debt)}>{formatUahSign(total_debt)}</Toned>}
        />
      )}
      <Toolbar className="prod-bar">
        <Button icon={Plus} kind="primary" onClick={() => setOpened('new')}>
          Постачальник
        </Button>
      </Toolbar>
      <CardList
        read={suppliers}
        icon={Truck}
        empty="Постачальників ще нема."
        emptyHint="Додай — і вибиратимеш їх у закупках."
        cardOf={({ name, phone, email, po_count, debt }) => ({
          title: name,
          text: dotted(phone, email, `${po_count} закуп.`),
          figure: canSeeCosts() && (
            <Toned tone={debtTone(debt)}>
              {debt > 0 ? formatUahSign(debt) : <CircleCheck size={17} aria-label="Боргу немає" />}
            </Toned>
          ),
          remark: debt > 0 && 'борг',
        })}
        onOpen={({ id }) => setOpened(id)}
      />
      {opened === 'new' && <ProductionSupplierEditor onClose={close} />}
      {typeof opened === 'number' && <ProductionSupplierCard supplierId={opened} onClose={close} />}
    </>
  )
}
