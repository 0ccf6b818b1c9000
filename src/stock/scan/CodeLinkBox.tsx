import { useState } from 'react'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { SearchBox } from '@/ui_kit/SearchBox'
import { Thumb } from '@/ui_kit/Thumb'
import { isName, type ScannedGoods } from '../intake'
import { LineText } from '../pieces'
import { shownSku } from '../stock'
import { useStockSearch } from '../stockData'

interface Props {
  code: string
  /** Of those that wait for it. */
  pieces: number
  onPick: (goods: ScannedGoods) => void
  onSkip: () => void
}

/** Finds the row that an unknown code belongs to. */
export function CodeLinkBox({ code, pieces, onPick, onSkip }: Props) {
  const [text, setText] = useState(isName(code) ? code : '')
  const found = useStockSearch(text.trim())
  return (
    <section className="stk-box stk-stack">
      <div className="stk-row">
        <h3 className="stk-heading stk-grow">Привʼязати код {code} до товару:</h3>
        {pieces > 1 && <Pill tone="warning">{pieces} шт</Pill>}
        <Button kind="ghost" onClick={onSkip}>
          Пропустити
        </Button>
      </div>
      <SearchBox
        className="stk-search"
        placeholder="пошук по артикулу або назві"
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        onChange={setText}
      />
      {text.trim() && (
        <Loaded read={found} isEmpty={({ items }) => items.length === 0} empty="Нічого не знайдено">
          {({ items }) => (
            <div className="stk-lines scan-found" data-scrolls inert={found.isLoading}>
              {items.map((row) => {
                const { sku, qty, cost_price: cost } = row
                const name = row.name || row.name_uk || sku
                const image = row.image_url || row.image || row.main_image_url
                return (
                  <button
                    key={sku}
                    type="button"
                    className="stk-line"
                    onClick={() => onPick({ sku, name, image, cost })}
                  >
                    <Thumb url={image} size={34} />
                    <LineText name={name}>
                      {shownSku(sku)} · {qty ?? 0} шт
                    </LineText>
                  </button>
                )
              })}
            </div>
          )}
        </Loaded>
      )}
    </section>
  )
}
