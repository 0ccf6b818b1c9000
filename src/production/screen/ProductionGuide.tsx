import { ClipboardList, FileText, ScrollText, ShoppingCart, Truck } from 'lucide-react'
import { useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import { Panel } from '@/ui_kit/Panel'
import { useMaterials, useRecipes } from '../productionData'
import './screen.css'

const PRODUCTION_GUIDE_STEPS = [
  { title: 'Постачальник сировини', hint: 'хто продає сировину', view: 'suppliers', Icon: Truck },
  { title: 'Закупівля', hint: 'купи сировину → на склад', view: 'purchases', Icon: ShoppingCart },
  { title: 'Рецепт', hint: 'з чого і скільки робиться', view: 'boms', Icon: ScrollText },
  { title: 'Замовлення', hint: 'зроби N → готове на склад', view: 'orders', Icon: ClipboardList },
  { title: 'Документи', hint: 'рахунок / накладна / Вчасно', view: 'documents', Icon: FileText },
] as const

/** For an account that has neither materials nor recipes. */
export function ProductionGuide({
  onOpen,
}: {
  onOpen: (view: (typeof PRODUCTION_GUIDE_STEPS)[number]['view']) => void
}) {
  const [isDismissed, setDismissed] = useState(() => readText('prod_guide_done') === '1')
  const materials = useMaterials().data
  const recipes = useRecipes().data
  if (isDismissed || materials?.total !== 0 || recipes?.items.length !== 0) return null

  function dismiss() {
    writeText('prod_guide_done', '1')
    setDismissed(true)
  }
  return (
    <Panel
      title="Як почати з виробництвом"
      actions={
        <Button kind="ghost" onClick={dismiss}>
          Зрозуміло, сховати
        </Button>
      }
    >
      <div className="prod-guide">
        {PRODUCTION_GUIDE_STEPS.map(({ title, hint, view, Icon }, place) => (
          <button key={view} type="button" onClick={() => onOpen(view)}>
            <i>{place + 1}</i>
            <b>{title}</b>
            <Icon size={16} aria-hidden="true" />
            <small>{hint}</small>
          </button>
        ))}
      </div>
      <p className="prod-quiet">
        Можна й без рецепта (індивідуальне замовлення — склад вкажеш при завершенні). Якщо вже маєш сировину — почни з
        «Сировина» і додай вручну.
      </p>
    </Panel>
  )
}
