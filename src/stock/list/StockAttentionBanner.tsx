import { ChevronDown, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { activeHintDismissals, dismissHint, runHintAction, type SetupHint, useSetupHints } from '@/core/hints'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { useConnectedChannels } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { readText, writeText } from '@/core/storage'
import { channelLabel, isMarketplace } from '@/core/vocab/channels'
import { IconButton } from '@/ui_kit/IconButton'
import { isFedByFile } from '../cardPrices'
import { useExpiringDiscounts } from '../discounts/discountData'
import { ExpiringDiscountsBanner } from '../discounts/ExpiringDiscountsBanner'
import { useNoSkuProducts } from './attentionData'

const noSkuProductsDialog = loadable(() => import('./NoSkuProductsDialog'))
const NOTE_KEY = 'kx_stock_truth_banner_dismissed_v1'
const MOST_HINTS = 3
const GRAVEST_LAST: readonly SetupHint['severity'][] = ['info', 'warning', 'error', 'critical']

interface Item {
  key: string
  severity: SetupHint['severity']
  /** In place of the text, where it takes more than a press. */
  body?: ReactNode
  text?: string
  addition?: string
  action?: { label: string; run: () => void }
  dismiss?: () => void
}
interface Props {
  /** Goods that are in stock at a marketplace without a quantity. */
  unknownQty: number
  onShowUnknown: () => void
}

/** One line, the gravest; the others are a press away, since the rows need the room. */
export function StockAttentionBanner({ unknownQty, onShowUnknown }: Props) {
  const hints = useSetupHints()
  const noSku = useNoSkuProducts()
  const { isShared } = useStockMode()
  const synced = useConnectedChannels().filter((key) => isMarketplace(key) && !isFedByFile(key))
  const [hiddenHints, setHiddenHints] = useState(() => Object.keys(activeHintDismissals()))
  const [hasNote, setHasNote] = useState(() => readText(NOTE_KEY) !== '1')
  const [isListOpen, setListOpen] = useState(false)
  const [isUnfolded, setUnfolded] = useState(false)
  const { data: ending } = useExpiringDiscounts(canDo('prices'))
  const [isRenewed, setRenewed] = useState(false)

  const items = hints
    .filter(({ id, section }) => (section === 'stock' || section === 'global') && !hiddenHints.includes(id))
    .slice(0, MOST_HINTS)
    .map(({ id, severity, title, description, cta_label, cta_action, dismissable }): Item => {
      const dismiss = () => {
        dismissHint(id)
        setHiddenHints([...hiddenHints, id])
      }
      const action = cta_label ? { label: cta_label, run: () => runHintAction(cta_action) } : undefined
      return { key: id, severity, text: title, addition: description, action, ...(dismissable && { dismiss }) }
    })
  if (noSku.length > 0)
    items.push({
      key: 'no-sku',
      severity: 'warning',
      text: `${noSku.length} ${noSku.length === 1 ? 'товар' : 'товарів'} у наявності без артикулу`,
      addition: 'не під контролем складу — ризик продати більше, ніж є',
      action: { label: 'Показати', run: () => setListOpen(true) },
    })
  if (unknownQty > 0)
    items.push({
      key: 'unknown-qty',
      severity: 'info',
      text: `${unknownQty} товарів «в наявності» без кількості`,
      addition: 'склад їх не веде — вкажіть кількість або прихід партії',
      action: { label: 'Показати', run: onShowUnknown },
    })
  if (ending?.count && !isRenewed)
    items.push({
      key: 'discounts',
      severity: 'warning',
      body: <ExpiringDiscountsBanner ending={ending} onRenewed={() => setRenewed(true)} />,
    })
  // With a quantity for each card, a change here reaches that card alone.
  if (hasNote && isShared && synced.length > 0)
    items.push({
      key: 'note',
      severity: 'info',
      text: `Кількість змінюйте тут — на майданчиках її оновить склад Kordyx: ${synced.map(channelLabel).join(', ')}`,
      dismiss() {
        writeText(NOTE_KEY, '1')
        setHasNote(false)
      },
    })
  items.sort((one, other) => GRAVEST_LAST.indexOf(other.severity) - GRAVEST_LAST.indexOf(one.severity))
  if (items.length === 0) return null

  return (
    <section className="kx-card stock-attention">
      <h2>Потребує уваги</h2>
      <ul>
        {(isUnfolded ? items : items.slice(0, 1)).map(({ key, severity, body, text, addition, action, dismiss }) => (
          <li key={key} data-severity={severity}>
            {body ?? (
              <p>
                {text}
                {addition && <span> — {addition}</span>}
              </p>
            )}
            {action && (
              <button type="button" className="kx-op-link" onClick={action.run}>
                {action.label} →
              </button>
            )}
            {dismiss && <IconButton icon={X} title="Сховати" onClick={dismiss} />}
          </li>
        ))}
      </ul>
      {items.length > 1 && (
        <button
          type="button"
          className="kx-op-link"
          aria-expanded={isUnfolded}
          onClick={() => setUnfolded(!isUnfolded)}
        >
          {isUnfolded ? 'Згорнути' : `Ще ${items.length - 1}`}
          <ChevronDown size={14} aria-hidden="true" />
        </button>
      )}
      {isListOpen && <LazyPart part={noSkuProductsDialog} items={noSku} onClose={() => setListOpen(false)} />}
    </section>
  )
}
