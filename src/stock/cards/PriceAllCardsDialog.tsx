/*
 * Sets one buyer price on several marketplace cards of an article. The cards are split into locked
 * and open ones; the open ones supply the starting price, the placeholder and the keys given to
 * the selection. Submitting sends the typed price and the ticked cards through useWrite, and the
 * answers are kept in state beside the text they were sent with. Each row then looks up its own
 * answer by key, which decides its message and the price shown, while Summary counts the answers
 * as a whole.
 */
import { Tag } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { shiftDay } from '@/core/dayTexts'
import { dotted, formatUah, parseAmount } from '@/core/format'
import { useConnectedChannels, useShops } from '@/core/shop'
import { kyivToday, shortDay } from '@/core/time'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { channelLabel, isMarketplace } from '@/core/vocab/channels'
import { FormDialog } from '@/ui_kit/FormDialog'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { useSelection } from '@/ui_kit/useSelection'
import { discountLabel, isFedByFile, priceableCards, priceLock, promBasePrice } from '../cardPrices'
import { cardChannel, startingPrice } from '../cardRules'
import { FeedLink } from '../FeedLink'
import { lossQuestion } from '../lossQuestion'
import { Toned } from '../pieces'
import {
  articleText,
  type MarketplaceCardRecord,
  type MasterStockRecord,
  type PriceAllResult,
  priceRowKey,
} from '../stock'
import { setPriceOfCards } from '../stockData'
import { priceRange } from '../stockList'
import { signedAmount } from '../typed'

/** One price for the buyer on several cards of an article. */
export default function PriceAllCardsDialog({ it, onClose }: { it: MasterStockRecord; onClose: () => void }) {
  const cards = priceableCards(it.variations)
  const { shops } = useShops()
  // Who has left all his marketplaces still sells by these prices: in his own orders, at the till and on his site.
  const isKeptHere = cards.length > 0 && cards.every((card) => priceLock(card, shops))
  // When isKeptHere holds, every card is locked by the real shop list, so the lock is asked again
  // with an empty list. Rows, ticks and the starting price must all use lockOf rather than
  // priceLock, or they would disagree about which cards are open.
  const lockOf = (card: MarketplaceCardRecord) => priceLock(card, isKeptHere ? [] : shops)
  const channels = useConnectedChannels()
  // Connected channels that are not marketplaces are not touched by this dialog; they are only
  // named in the last hint.
  const ownPrices = channels.filter((key) => !isMarketplace(key))
  const open = cards.filter((card) => !lockOf(card))
  // The initialiser runs on the first render only, so a later refresh of the cards does not
  // overwrite what has been typed.
  const [text, setText] = useState(() => startingPrice(open))
  const chosen = useSelection(open.map(priceRowKey))
  /** They stand until the next ones, with the price that they are about. */
  const [sent, setSent] = useState<{ text: string; results: PriceAllResult[] } | null>(null)
  const results = sent?.results
  const { write, isBusy, error } = useWrite({ otherwise: 'Не вдалося змінити ціну' })
  // Unreadable or empty text becomes 0, which stands for "no price yet": it blocks submitting and
  // makes CardNews leave out its calculation.
  const price = parseAmount(text) ?? 0
  // Filtered from the current cards, so a key still selected for a card that has gone is not sent.
  const ticked = cards.filter((card) => chosen.has(priceRowKey(card)))
  // Matched by key and not by position, because only ticked cards are sent and the answers need
  // not line up with the rows.
  const resultOf = (card: MarketplaceCardRecord) => results?.find((one) => priceRowKey(one) === priceRowKey(card))
  // A successful answer outranks the card's own price, which may still be the old one. A card at
  // 500 answered with new_price 450 shows 450 at once; without a new_price, or with 0, it shows
  // card.price.
  const priceNow = (card: MarketplaceCardRecord) => {
    const result = resultOf(card)
    return (result?.ok && result.new_price) || card.price
  }

  async function handleSubmit() {
    async function send() {
      // Old answers go before the request, so if it fails no marks from an earlier price stay
      // beside the rows. Being inside send, this happens only once write really runs it.
      setSent(null)
      // The text is the one typed at the moment of sending. Editing the field afterwards makes it
      // differ from sent.text, and data-kept turns false.
      setSent({ text, ...(await setPriceOfCards(it.sku, price, ticked)) })
    }
    await write(send, { asks: lossQuestion(price, it) })
  }

  // Submitting needs a positive price and at least one ticked card whose price differs from it.
  // With cards at 450 and 500 and 450 typed, the second is enough, and both are sent; once both
  // stand at 450 the button is off until another price is typed.
  return (
    <FormDialog
      icon={Tag}
      title="Ціна на всіх майданчиках"
      subtitle={dotted(articleText(it.sku), it.name)}
      submitLabel="Змінити на всіх"
      busyLabel="Змінюю…"
      cancelLabel={results ? 'Закрити' : 'Скасувати'}
      canSubmit={price > 0 && ticked.some((card) => priceNow(card) !== price)}
      error={error}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <AmountField
        label="Нова ціна, грн"
        autoFocus={!NO_AUTO_KEYBOARD}
        data-kept={sent?.text === text}
        placeholder={priceRange(open)}
        value={text}
        onChange={(typed) => setText(signedAmount(typed))}
      />
      <div className="stk-lines">
        <span className="lg-label lg-label--soft">
          Картки товару · вибрано {chosen.selected.size} з {cards.length}
        </span>
        {cards.map((card) => {
          const key = priceRowKey(card)
          const { label, color } = cardChannel(card.marketplace)
          const result = resultOf(card)
          const lock = lockOf(card)
          // A locked row is dimmed only while it has no answer, so a result stays readable. The
          // boxes are also disabled while a request runs, which keeps the ticks as they were sent.
          return (
            // biome-ignore lint/a11y/noLabelWithoutControl: the box inside is its control
            <label key={key} className="stk-line" data-dimmed={(lock && !result) || undefined}>
              <KXCheck
                ariaLabel={dotted(label, card.shop_name, card.name)}
                checked={chosen.has(key)}
                disabled={lock !== null || isBusy}
                onChange={() => chosen.toggle(key)}
              />
              <span className="stk-text">
                <span>
                  <b className="stk-channel" style={{ '--channel': color } as CSSProperties}>
                    {label}
                  </b>{' '}
                  {card.shop_name && `· ${card.shop_name}`}
                </span>
                <small className="stk-cut" title={card.name}>
                  {card.name}
                </small>
                <CardNews
                  card={card}
                  warning={lock}
                  daysLeft={it.discount_days_to_expire}
                  price={price}
                  result={result}
                />
              </span>
              <b className="stk-figure">{formatUah(priceNow(card), { unit: 'грн', digits: 'exact' })}</b>
            </label>
          )
        })}
      </div>
      <p className="kx-hint">
        {isKeptHere
          ? 'Майданчики відключено: ціна зміниться лише в Kordyx — для ваших замовлень, каси й сайту.'
          : 'Нова ціна — та, яку побачить покупець.'}
        {channels.includes('prom') && ' Де діє знижка Prom, вона лишається, а базова ціна перераховується.'}
        {channels.includes('rozetka') && ' Розетка може відправити велику зміну ціни на погодження.'}
        {cards.some(({ marketplace }) => isFedByFile(marketplace)) && (
          <>
            {' '}
            Епіцентр візьме її з <FeedLink>вашого фіда (XML)</FeedLink>.
          </>
        )}
      </p>
      {ownPrices.length > 0 && (
        <p className="kx-hint">Свою ціну тримають: {ownPrices.map(channelLabel).join(', ')}. Там її змінюють окремо.</p>
      )}
      {results && <Summary results={results} />}
    </FormDialog>
  )
}

interface NewsProps {
  card: MarketplaceCardRecord
  /** Why it takes no price here. */
  warning: string | null
  /** Of the article's discount at Prom. */
  daysLeft: number | null | undefined
  /**
   * 0 while nothing usable is typed.
   */
  price: number
  result?: PriceAllResult
}
/**
 * The first case that fits wins: the answer, then the lock, then the note on a Prom discount. A
 * fresh result therefore hides the warning for the same card.
 */
function CardNews({ card, warning, daysLeft, price, result }: NewsProps) {
  // An answer may be ok and still carry an error; that is shown as changed in Kordyx only.
  if (result?.ok) return <Toned tone="positive">{result.error ? '✓ Змінено лише в Kordyx' : '✓ Змінено'}</Toned>
  if (result) return <Toned tone={result.skipped ? 'warning' : 'negative'}>⚠ {result.error || 'Не вдалося'}</Toned>
  if (warning) return <Toned tone="warning">{warning}</Toned>
  if (card.marketplace !== 'prom' || !card.discount_active || !card.discount) return null
  // The discount's own end date comes first, otherwise it is counted from today in Kyiv: on 10 May
  // with 5 days left it gives 15 May. The typeof test lets 0 through, meaning today, and until
  // stays null when neither is known.
  const until = card.discount.until ?? (typeof daysLeft === 'number' ? shiftDay(kyivToday(), daysLeft) : null)
  if (!price)
    return (
      <small>
        Знижку {discountLabel(card.discount)} збережемо{until && ` до ${shortDay(until)}`}
      </small>
    )
  const [base, paid] = [promBasePrice(card, price), price].map((sum) =>
    formatUah(sum, { unit: 'грн', digits: 'exact' }),
  )
  // The end date still belongs to the discount, so the base price is announced from the day after:
  // until 15 May the buyer pays the typed price, from 16 May the base one.
  return (
    <small>
      Знижку {discountLabel(card.discount)} збережемо:{' '}
      {until
        ? `до ${shortDay(until)} покупець платить ${paid}, з ${shortDay(shiftDay(until, 1))} — ${base}`
        : `базова ціна стане ${base}, для покупця — ${paid}`}
    </small>
  )
}

function Summary({ results }: { results: PriceAllResult[] }) {
  const changed = results.filter(({ ok }) => ok).length
  // Everything not ok counts here, skipped cards included: 5 answers with 3 ok read as 3 changed
  // and 2 not, in the warning tone.
  const failed = results.length - changed
  return (
    <Note isNews tone={failed > 0 ? 'warning' : 'positive'}>
      {failed > 0
        ? `Змінено ${changed}, не змінено ${failed} — причина біля картки`
        : `Змінено на всіх вибраних картках (${changed})`}
    </Note>
  )
}
