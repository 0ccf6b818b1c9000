/*
 * Shows the production section as a row of tabs, sometimes a second row of switches, and the
 * chosen view beneath them. The state is a single view key; the highlighted tab, the second row
 * and the component to draw are all worked out from it, so they can't disagree. Both rows and the
 * guide write to that same key.
 */
import { Boxes, ClipboardList, Factory, FileText, ScrollText, Wallet } from 'lucide-react'
import { type ComponentType, useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { GlassSeg, type SegOption } from '@/ui_kit/GlassSeg'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { RawMaterialsTab } from './materials/RawMaterialsTab'
import { ConveyorBoard } from './orders/ConveyorBoard'
import { ProductionOrdersTab } from './orders/ProductionOrdersTab'
import { PurchaseOrdersTab } from './purchases/PurchaseOrdersTab'
import { RecipesTab } from './recipes/RecipesTab'
import { ExpiringAlert } from './screen/ExpiringAlert'
import { ProductionGuide } from './screen/ProductionGuide'
import './production.css'

/**
 * Made once at module level, so every render hands LazyPart the same loadable. The import inside
 * is a function, which leaves the loading to be started later.
 */
const suppliersTab = loadable(() => import('./purchases/ProductionSuppliersTab'))
const documentsTab = loadable(() => import('./sales_documents/ProductionDocumentsTab'))
const expensesTab = loadable(() => import('./expenses/ProductionExpensesTab'))

/**
 * `satisfies` checks that each entry is a component yet keeps the literal keys, from which View is
 * derived. A tab that names a key absent here won't compile.
 */
const VIEWS = {
  orders: ProductionOrdersTab,
  conveyor: ConveyorBoard,
  boms: RecipesTab,
  materials: RawMaterialsTab,
  purchases: PurchaseOrdersTab,
  // Kept in this constant because React compares component types by identity: an arrow made during
  // render would be a new type each time and remount the part.
  suppliers: () => <LazyPart part={suppliersTab} />,
  documents: () => <LazyPart part={documentsTab} />,
  expenses: () => <LazyPart part={expensesTab} />,
} satisfies Record<string, ComponentType>
type View = keyof typeof VIEWS

const PRODUCTION_TABS: readonly SegOption<View>[] = [
  ['orders', 'Замовлення', ClipboardList],
  ['boms', 'Рецепти', ScrollText],
  ['materials', 'Сировина', Boxes],
  ['documents', 'Документи', FileText],
  ['expenses', 'Витрати', Wallet],
]
/** The first view of each row is the one that its tab opens. */
const SECOND_LEVELS: readonly (readonly SegOption<View>[])[] = [
  [
    ['orders', 'Список'],
    ['conveyor', 'Конвеєр'],
  ],
  [
    ['materials', 'Залишки'],
    ['purchases', 'Закупівлі'],
    ['suppliers', 'Постачальники'],
  ],
]

export default function ProductionScreen() {
  const [view, setView] = useState<View>('orders')
  // For 'suppliers' this finds the materials row, whose first key lights the upper tab. 'boms' is
  // in no row, so the tab falls back to the view itself and no second row is drawn.
  const siblings = SECOND_LEVELS.find((level) => level.some(([key]) => key === view))
  // Capitalised because JSX takes a lower-case tag for an HTML element. Another view is another
  // component type, so the old one unmounts and loses its local state.
  const Body = VIEWS[view]
  return (
    <Screen className="prod-screen">
      <ScreenHeader
        title={
          <>
            <Factory size={20} aria-hidden="true" /> Виробництво
          </>
        }
        subtitle="Облік сировини, рецепти та виробничі замовлення. Завершили замовлення — готове саме стає на склад."
      />
      <ReservedPlace name="production">
        <ProductionGuide onOpen={setView} />
        <ExpiringAlert />
      </ReservedPlace>
      <div className="prod-tabs">
        <GlassSeg
          ariaLabel="Розділи виробництва"
          options={PRODUCTION_TABS}
          value={siblings?.[0]?.[0] ?? view}
          onChange={setView}
        />
        {siblings && <GlassSeg ariaLabel="Вигляд" size="sm" options={siblings} value={view} onChange={setView} />}
      </div>
      <Body />
    </Screen>
  )
}
