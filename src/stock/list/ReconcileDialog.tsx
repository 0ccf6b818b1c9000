import { Check, RefreshCw, Store } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { cardChannel } from '../cardRules'
import { LineText, Toned } from '../pieces'
import { type ReconcileReport, type ReconcileShop, shownSku } from '../stock'
import { runReconcile } from './attentionData'

const SHORT_NAMES: Readonly<Record<string, string>> = { prom: 'Pr', rozetka: 'Rz' }

type Shops = [heading: string, shop: ReconcileShop][]
const totalOf = (shops: Shops, of: 'diverged' | 'reconciled') =>
  shops.reduce((sum, [, shop]) => sum + (shop[of] ?? 0), 0)

/** A fix also counts as differing what it has just brought into line. */
const leftBy = ({ per_shop }: ReconcileReport): Shops =>
  Object.entries(per_shop ?? {}).map(([heading, shop]) => [
    heading,
    { ...shop, diverged: Math.max(0, (shop.diverged ?? 0) - (shop.reconciled ?? 0)) },
  ])

function summaryOf(shops: Shops, isFixed: boolean): string {
  if (isFixed) return `Вирівняно ${totalOf(shops, 'reconciled')} артикулів зі складом по всіх ФОПах.`
  const diverged = totalOf(shops, 'diverged')
  return diverged > 0
    ? `${diverged} артикулів мають qty на маркетплейсах ≠ запас на складі`
    : 'Усі листинги (Prom + Розетка) на всіх ФОПах = master_stock'
}

export default function ReconcileDialog({ checked, onClose }: { checked: ReconcileReport; onClose: () => void }) {
  const [fixed, setFixed] = useState<ReconcileReport | null>(null)
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  const shops = fixed ? leftBy(fixed) : Object.entries(checked.per_shop ?? {})
  const hasDifferences = totalOf(shops, 'diverged') > 0
  const isOpen = hasDifferences && !fixed
  return (
    <Dialog
      icon={RefreshCw}
      title={hasDifferences ? 'Знайдено розсинхрон' : 'Залишки синхронні'}
      subtitle={summaryOf(shops, fixed !== null)}
      maxWidth={540}
      isBusy={isBusy}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body stk-body">
            <ul className="stk-lines">
              {shops.map(([heading, shop]) => (
                <ShopLine key={heading} heading={heading} shop={shop} isFixed={fixed !== null} />
              ))}
            </ul>
            {isOpen && <Differences shops={shops} />}
            <ErrorNote error={error} />
          </div>
          <DialogFooter>
            <Button size="lg" disabled={isBusy} onClick={close}>
              Закрити
            </Button>
            {isOpen && canDo('stock_edit') && (
              <Button
                icon={Check}
                size="lg"
                kind="primary"
                isBusy={isBusy}
                busyLabel="Виправляю…"
                onClick={() => write(async () => setFixed(await runReconcile('fix')))}
              >
                Виправити всі
              </Button>
            )}
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}

function ShopLine({ heading, shop, isFixed }: { heading: string; shop: ReconcileShop; isFixed: boolean }) {
  const { diverged = 0, reconciled = 0 } = shop
  const compared = shop.total_checked ?? shop.total ?? 0
  return (
    <li className="stk-line">
      <Toned tone={diverged || reconciled ? 'warning' : 'neutral'}>
        <Store size={16} aria-hidden="true" />
      </Toned>
      <LineText name={heading}>{compared > 0 && `Перевірено ${compared} артикулів`}</LineText>
      <b className="stk-figure">
        {isFixed && reconciled > 0 && <Toned tone="positive">✓ Вирівняно {reconciled}</Toned>}
        {diverged > 0 && <Toned tone="warning">{diverged} розсинхрон</Toned>}
        {!isFixed && diverged === 0 && <Toned tone="positive">✓ Все ОК</Toned>}
      </b>
    </li>
  )
}

const Differences = ({ shops }: { shops: Shops }) => (
  <>
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keyboard */}
    <section className="stk-table-box" aria-label="Розбіжності" tabIndex={0}>
      <table className="kx-table">
        <thead>
          <tr>
            <th data-wide>Товар · ФОП</th>
            <th className="num">На листингах</th>
            <th className="num">Стане (склад)</th>
          </tr>
        </thead>
        <tbody>
          {shops.flatMap(([heading, { shop_name = heading, details = [] }]) =>
            details.map(({ sku, target, cards }) => (
              <tr key={`${heading} ${sku}`}>
                <td>
                  <LineText name={cards[0]?.name || sku}>
                    SKU {shownSku(sku)} · {shop_name}
                  </LineText>
                </td>
                <td className="num">
                  {cards.map(({ id, marketplace, old_qty }) => (
                    <div key={id} className="stk-marketplace" data-marketplace={marketplace}>
                      {SHORT_NAMES[marketplace] ?? cardChannel(marketplace).label} {old_qty ?? '—'}
                    </div>
                  ))}
                </td>
                <td className="num">
                  <Toned tone="positive">→ {target}</Toned>
                </td>
              </tr>
            )),
          )}
        </tbody>
      </table>
    </section>
    <p className="kx-hint">
      Каноном береться master_stock.qty (склад) — пушиться на ВСІ листинги цього SKU на ВСІХ ФОПах (Prom + Розетка).
    </p>
  </>
)
