import { Link2 } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { dotted, normKey } from '@/core/format'
import { useDebounced } from '@/core/useDebounced'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { FirstOnly } from '@/ui_kit/FirstOnly'
import { FormDialog } from '@/ui_kit/FormDialog'
import { KXCheck } from '@/ui_kit/KXCheck'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { SearchBox } from '@/ui_kit/SearchBox'
import { Thumb } from '@/ui_kit/Thumb'
import { cardChannel } from '../cardRules'
import { LineText } from '../pieces'
import { isNoSkuKey, MOST_CARDS_FOUND, priceRowKey, type SkuLinkCard } from '../stock'
import { linkCards, useLinkableCards } from './cardData'

const aboutCard = ({ marketplace, shop_name, sku, orig_sku, qty }: SkuLinkCard) =>
  dotted(
    cardChannel(marketplace).label,
    shop_name,
    `арт. ${orig_sku || sku || 'без артикулу'}`,
    orig_sku && `вже привʼязана до ${sku}`,
    qty !== null && `${qty} шт`,
  )

export default function LinkCardsPicker({ sku, onClose }: { sku: string; onClose: () => void }) {
  const [text, setText] = useState('')
  /** Kept across searches. */
  const [chosen, setChosen] = useState<SkuLinkCard[]>([])
  const [news, setNews] = useState('')
  const { write, error } = useWrite({ otherwise: 'помилка' })
  const asked = useDebounced(text.trim(), 300)
  const isAsked = asked.length >= 2
  const found = useLinkableCards(isAsked ? asked : null)
  const cards = found.data?.items?.filter((card) => normKey(card.sku) !== normKey(sku)) ?? []
  const besides = (card: SkuLinkCard) => chosen.filter((one) => priceRowKey(one) !== priceRowKey(card))

  async function handleLink() {
    let isWhole = false
    setNews('')
    await write(async () => {
      const { linked, skipped } = await linkCards(sku, chosen)
      isWhole = skipped.length === 0
      if (!isWhole) setNews(`Привʼязано ${linked}. Пропущено: ${skipped.map(({ reason }) => reason).join('; ')}`)
    })
    return isWhole
  }

  return (
    <FormDialog
      icon={Link2}
      title="Привʼязати картку"
      subtitle={`До ${isNoSkuKey(sku) ? 'товару без артикулу' : `артикулу ${sku}`} — один залишок і одне списання`}
      maxWidth={560}
      zIndex={1330}
      submitLabel={chosen.length > 0 ? `Привʼязати ${chosen.length}` : 'Оберіть картки'}
      busyLabel="Привʼязую…"
      cancelLabel={null}
      canSubmit={chosen.length > 0}
      isDirty={chosen.length > 0 && !news}
      error={error}
      onSubmit={handleLink}
      onClose={onClose}
    >
      <p className="kx-hint">
        Той самий товар на іншому Prom чи Розетці під іншим артикулом. Артикули на майданчиках не змінюються — у Kordyx
        картка рахується як цей товар: продаж будь-де списує один залишок, і він розходиться на всі картки.
      </p>
      <SearchBox
        className="stk-search"
        placeholder="Назва або артикул картки…"
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        onChange={setText}
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
      />
      {!isAsked && <p className="kx-waiting">Почніть вводити назву або артикул.</p>}
      {isAsked && (
        <Loaded
          read={found}
          loadingText="Шукаю…"
          isEmpty={() => cards.length === 0}
          empty="Нічого не знайдено на Prom і Розетці."
        >
          {() => (
            <div className="stk-lines" data-scrolls>
              {cards.map((card) => (
                // biome-ignore lint/a11y/noLabelWithoutControl: the box inside is its control
                <label key={priceRowKey(card)} className="stk-line">
                  <Thumb url={card.image_url} size={38} />
                  <LineText name={card.name}>{aboutCard(card)}</LineText>
                  <KXCheck
                    ariaLabel={dotted(card.name, aboutCard(card))}
                    checked={besides(card).length < chosen.length}
                    onChange={(isTicked) => setChosen(isTicked ? [...chosen, card] : besides(card))}
                  />
                </label>
              ))}
              <FirstOnly count={found.data?.items?.length ?? 0} most={MOST_CARDS_FOUND} />
            </div>
          )}
        </Loaded>
      )}
      {chosen.length > 0 && (
        <Note>Залишок буде як у цього товару — кількість на привʼязаних картках зміниться на нього.</Note>
      )}
      {news && (
        <Note ref={bringIntoView} tone="positive">
          {news}
        </Note>
      )}
    </FormDialog>
  )
}
