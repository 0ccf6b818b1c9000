/*
 * Lists the cards linked to an article under another article code, and lets those with the
 * stock_edit right unlink them or link more. The links come from useSkuLinks and pass through
 * unlistedLinks together with the row's own variations. Unlinking goes through useWrite with
 * linkBack as its undo, while linking is left to a picker mounted on demand.
 */
import { Link2 } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { cardChannel, unlistedLinks } from '../cardRules'
import { LineText } from '../pieces'
import { type MarketplaceCardRecord, priceRowKey } from '../stock'
import { linkBack, unlinkCard, useSkuLinks } from './cardData'

/**
 * Kept at module level so that renders share one loadable; the import sits in a function and does
 * not run with this module.
 */
const linkCardsPicker = loadable(() => import('./LinkCardsPicker'))

/** Cards with another article that count as this row's goods. */
export function SkuLinksPanel({ sku, variations }: { sku: string; variations: MarketplaceCardRecord[] }) {
  // Empty until the links have loaded, so the heading does not flash up early.
  const links = unlistedLinks(useSkuLinks(sku), sku, variations)
  const [isPicking, setPicking] = useState(false)
  // One hook serves all rows: the key given to write disables only that link's button, while the
  // error is shared and shown below the list.
  const { write, isRunning, error } = useWrite({ otherwise: 'помилка' })
  const mayChange = canDo('stock_edit')
  return (
    <>
      {links.length > 0 && <h3 className="stk-heading">Привʼязані картки з іншим артикулом</h3>}
      <ul className="stk-lines">
        {links.map((link) => {
          const key = priceRowKey(link)
          return (
            <li key={key} className="stk-line">
              <LineText name={link.name || String(link.product_id)}>
                {dotted(cardChannel(link.marketplace).label, link.shop_name)} · артикул на майданчику{' '}
                <span className="kx-mono">{link.orig_sku || '—'}</span>
              </LineText>
              {mayChange && (
                <Button
                  disabled={isRunning(key)}
                  onClick={() => write(() => unlinkCard(link), { key, undo: () => linkBack(sku, link) })}
                >
                  Відвʼязати
                </Button>
              )}
            </li>
          )
        })}
      </ul>
      {mayChange && (
        <Button icon={Link2} onClick={() => setPicking(true)}>
          Привʼязати картку з іншим артикулом
        </Button>
      )}
      <ErrorNote error={error} />
      {isPicking && <LazyPart part={linkCardsPicker} sku={sku} onClose={() => setPicking(false)} />}
    </>
  )
}
