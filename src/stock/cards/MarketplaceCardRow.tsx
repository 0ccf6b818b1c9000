import { Check, ExternalLink, Pencil } from 'lucide-react'
import type { CSSProperties } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatOwnSum, formatUah } from '@/core/format'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { useBriefState } from '@/core/useBriefState'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import { Thumb } from '@/ui_kit/Thumb'
import { cabinetLink, isFedByFile } from '../cardPrices'
import { cardChannel, foreignArticle, hasContentEditor, hasDiscount, linkOf, mayDetach } from '../cardRules'
import { FeedLink } from '../FeedLink'
import type { CardDialog, OpenDialog } from '../list/StockDialogs'
import type { MarketplaceCardRecord } from '../stock'
import { CardQty } from './CardQty'
import { detachCard, linkBack, resolveSkuConflict, useSkuLinks } from './cardData'
import './cards.css'

const SAVED_FLASH_MS = 1_800
const NEW_TAB = { target: '_blank', rel: 'noopener noreferrer' }
const PRICE_HINTS: Readonly<Record<string, string>> = {
  kasta: 'Клік — редагування 3 цін Kasta (продаж / стара / акційна)',
  prom: 'Клік — повне редагування ціни Prom (база + знижка + дата кінця)',
  rozetka: 'Клік — редагування ціни Розетка (price + price_old)',
}

interface Props {
  card: MarketplaceCardRecord
  /** Of the stock row. */
  sku: string
  /** How many cards the row has. */
  groupSize: number
  onOpen: (dialog: OpenDialog) => void
}

/** One listing of a stock row: where it lives, what it holds, and what can be changed on it alone. */
export function MarketplaceCardRow({ card, sku, groupSize, onOpen }: Props) {
  const link = linkOf(useSkuLinks(sku), card)
  const [isSaved, setSaved] = useBriefState(false, SAVED_FLASH_MS)
  const { label, color } = cardChannel(card.marketplace)
  const cabinet = cabinetLink(card)
  const article = foreignArticle(link, sku)
  const mayPrice = canDo('prices')
  const priceHint = mayPrice && PRICE_HINTS[card.marketplace]
  const isFed = isFedByFile(card.marketplace)
  const priceElsewhere =
    isFed || card.marketplace === 'manual'
      ? `Ціну змінюють у рядку товару${isFed ? ', звідти вона йде у ваш фід (XML)' : ''}`
      : `Ціна ${label} (редагування в кабінеті маркетплейса)`

  const open = (kind: CardDialog['kind']) => onOpen({ kind, card, sku, onSaved: () => setSaved(true) })
  return (
    <li className="stk-stack">
      <div className="stk-line stock-card" data-wraps style={{ '--channel': color } as CSSProperties}>
        <Thumb url={card.image} size={38} />
        <div className="stk-text">
          <div className="stock-card-name">
            <span>{card.name || '—'}</span>
            {mayPrice && hasContentEditor(card) && (
              <IconButton
                icon={Pencil}
                className="stk-quiet"
                title="Змінити назву чи опис на Prom"
                onClick={() => open('card-texts')}
              />
            )}
          </div>
          <small className="stock-card-meta">
            {cabinet ? (
              <a className="stk-channel" href={cabinet} title="Відкрити в кабінеті маркетплейса" {...NEW_TAB}>
                {label}
              </a>
            ) : (
              <span className="stk-channel">{label}</span>
            )}
            {card.shop_name && <span>· {card.shop_name}</span>}
            {article && (
              <span title="Привʼязана картка: на майданчику в неї інший артикул">
                · артикул на майданчику <span className="kx-mono">{article}</span>
              </span>
            )}
            <CardQty sku={sku} card={card} />
            {isFed && (
              <span>
                · ціна й залишок ідуть із <FeedLink>вашого фіда (XML)</FeedLink>
              </span>
            )}
          </small>
        </div>
        {canDo('stock_edit') && mayDetach(card, groupSize, link !== undefined) && (
          <DetachButton card={card} sku={sku} />
        )}
        {cabinet && (
          <ButtonLink kind="ghost" href={cabinet} title={`Відкрити цю картку в кабінеті ${label}`} {...NEW_TAB}>
            На товар <ExternalLink size={12} aria-hidden="true" />
          </ButtonLink>
        )}
        <Button
          className="stock-card-price"
          data-saved={isSaved || undefined}
          title={priceHint || (mayPrice ? priceElsewhere : NO_RIGHT_TEXT)}
          aria-disabled={!priceHint}
          onClick={() => priceHint && open(card.marketplace === 'kasta' ? 'kasta-prices' : 'card-price')}
        >
          {isSaved && <Check size={13} aria-hidden="true" />}
          {hasDiscount(card) && <s>{formatOwnSum(card.original_price)}</s>}
          {formatUah(card.price, { unit: 'грн' })}
        </Button>
      </div>
      <SkuConflict card={card} />
    </li>
  )
}

function DetachButton({ card, sku }: Pick<Props, 'card' | 'sku'>) {
  const { write, isBusy, error } = useWrite({ otherwise: 'помилка' })
  return (
    <Button
      kind={error ? 'danger' : 'ghost'}
      title={error ?? 'Винести цю картку окремим рядком на Складі. Артикул на майданчику не зміниться'}
      disabled={isBusy}
      onClick={() => write(() => detachCard(card), { undo: () => linkBack(sku, card) })}
    >
      {error ?? 'Відвʼязати'}
    </Button>
  )
}

/** The marketplace has given the card the article of another row. */
function SkuConflict({ card }: Pick<Props, 'card'>) {
  const { write, isBusy, error } = useWrite({ otherwise: 'помилка' })
  if (!card.sku_conflict) return null
  const { platform_sku, here_qty, there_qty } = card.sku_conflict
  const keepButton = (keep: 'here' | 'there', qty: number) => (
    <Button disabled={isBusy || !canDo('stock_edit')} onClick={() => write(() => resolveSkuConflict(card, keep))}>
      Лишити {qty} шт
    </Button>
  )
  return (
    <>
      <Note tone="warning" className="stock-banner">
        <p>
          На {cardChannel(card.marketplace).label} у цієї картки тепер артикул <b>{platform_sku}</b>. Обʼєднати з
          товаром цього артикулу: тут {here_qty} шт, у товарі {there_qty} шт. Який залишок лишити?
        </p>
        {keepButton('here', here_qty)}
        {keepButton('there', there_qty)}
      </Note>
      <ErrorNote error={error} />
    </>
  )
}
