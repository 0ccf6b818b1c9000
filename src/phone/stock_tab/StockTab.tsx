/*
 * Draws the stock tab: a search field, filter chips with a category select, and one row per goods
 * record. What is asked for is held in the phone context's stock, which the chips, the select and
 * the empty note all read or set. A change in it gives useStockPages another address to read. A
 * tap on "−" runs through the handlers of useRowActions to adjustStock, which changes the shown
 * quantity first and then sends it, and a notice can offer the pieces back.
 */
import { useMemo, useRef, useState } from 'react'
import { OFFERED_MS } from '@/core/api/offerBack'
import { useWrite } from '@/core/api/useWrite'
import { dotted, normKey } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { useConnectedChannels } from '@/core/shop'
import { useKitParts, writeOffQuestion } from '@/stock/kits'
import { isFilterOffered, type MasterStockRecord, type StockListResponse } from '@/stock/stock'
import { hiddenText } from '@/stock/stockList'
import { Chip, GlassButton, SearchField, StateNote, Waiting } from '../controls'
import { StockRow } from '../goods/StockRow'
import { LoadMoreButton } from '../main/LoadMoreButton'
import { usePhone } from '../main/phoneContext'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { goodsName } from '../screen_kit/GoodsSearch'
import { adjustStock, rereadStock, useStockPages } from './stockData'

/**
 * Key, label and tone. The key goes into the address as the filter and also finds the chip's
 * number in the counts of the answer.
 */
const FILTERS = [
  ['all', 'Усі', 'accent'],
  ['available', 'В наявності', 'accent'],
  ['out_of_stock', 'Немає', 'red'],
  ['low', 'Закінчується', 'amber'],
  ['dead', 'Мертвий стік', 'red'],
  ['no_cost', 'Без собівартості', 'amber'],
  ['no_discount', 'Prom без знижки', 'amber'],
] as const

/** A finger that bounces on "−" takes off one piece, not two. */
const RESTS_MS = 400

/** They stay the same functions, so that a letter in the search or a tap on one row draws no other row anew. */
function useRowActions() {
  const { open } = usePhone().sheets
  const kits = useKitParts()
  const latestKits = useRef(kits)
  // Set at every render, because the handlers below are made once and would otherwise go on using
  // the kits and the write of that first render.
  latestKits.current = kits
  const { write } = useWrite({ notice: 'Залишок не підтверджено', reread: rereadStock })
  const latest = useRef(write)
  latest.current = write
  return useMemo(() => {
    // This set and the map below are shared by all rows and outlive a render; they start empty
    // again only if open changes.
    const inFlight = new Set<string>()
    /** The pieces that one notice offers back: those taken off a row one after the other. */
    const taken = new Map<string, { pieces: number; at: number }>()
    /** "+" only takes in a purchase, with its cost. */
    function wayBack(row: MasterStockRecord) {
      const { sku } = row
      const before = taken.get(sku)
      // Three pieces taken off quickly count 1, 2, 3, so the last notice names 3 and its way back
      // sends +3. Each piece renews the time, so the span runs from the latest one; after a pause
      // of OFFERED_MS or longer the count starts at 1.
      const pieces = 1 + (before && Date.now() - before.at < OFFERED_MS ? before.pieces : 0)
      taken.set(sku, { pieces, at: Date.now() })
      function back() {
        // Forgotten before the pieces go back, so that the next one taken off counts from 1 and
        // does not offer them a second time.
        taken.delete(sku)
        return latest.current(() => adjustStock(sku, pieces), { key: `back:${sku}` })
      }
      return { done: dotted(`Списано ${pieces} шт`, goodsName(row)), about: `stock:${sku}`, back }
    }
    return {
      onOpen: (row: MasterStockRecord) => open('listings', row),
      onOpenBatches: (row: MasterStockRecord) => open('batches', row),
      async onTakeOff(row: MasterStockRecord) {
        const { sku } = row
        // Further taps on the same row are dropped, while other rows can still be tapped.
        if (inFlight.has(sku)) return
        inFlight.add(sku)
        haptic()
        const kit = latestKits.current.get(normKey(sku))
        // For goods that are no kit this stays undefined. A kit gets a question beforehand and no
        // way back afterwards, as its undo gives null.
        const asks = kit && writeOffQuestion(sku, kit)
        await latest.current(() => adjustStock(sku, -1), { key: sku, asks, undo: () => (kit ? null : wayBack(row)) })
        // The rest is counted from the end of the write, not from the tap.
        setTimeout(() => inFlight.delete(sku), RESTS_MS)
      },
    }
  }, [open])
}

export function StockTab() {
  const { stock, entry } = usePhone()
  // onTakeOff is kept apart from the spread since a row gets it only with the right to edit stock.
  const { onTakeOff, ...actions } = useRowActions()
  const { answer, rows, total, error, reload, more } = useStockPages(entry.id, stock.asked)
  return (
    <>
      <SearchField placeholder="Пошук товару або артикулу" value={stock.typed} onChange={stock.setTyped} />
      <StockFilters answer={answer} />
      {!rows && <Waiting error={error} onRetry={reload} />}
      {rows?.length === 0 && <NoGoods />}
      {rows && rows.length > 0 && (
        <h2 className="ph-caption">{dotted('Склад', entry.name, total, answer && hiddenText(answer, stock.asked))}</h2>
      )}
      {rows?.map((row) => (
        <StockRow
          key={row.sku}
          p={row}
          {...actions}
          onTakeOff={currentPermissions.act('stock_edit') ? onTakeOff : undefined}
        />
      ))}
      <LoadMoreButton {...more} />
    </>
  )
}

function NoGoods() {
  const { asked, setFilter, setCategory } = usePhone().stock
  // The search is left out on purpose of the reset: showAll keeps it, so the same words are then
  // sought in the whole stock.
  const isNarrowed = asked.filter !== 'all' || asked.category !== ''
  function showAll() {
    setFilter('all')
    setCategory('')
  }
  return (
    <StateNote>
      {asked.search ? 'Нічого не знайдено' : 'Товарів нема'}
      {isNarrowed && (
        <GlassButton onClick={showAll}>{asked.search ? 'Шукати в усьому складі' : 'Показати весь склад'}</GlassButton>
      )}
    </StateNote>
  )
}

function StockFilters({ answer }: { answer: StockListResponse | undefined }) {
  const { asked, setFilter, setCategory } = usePhone().stock
  // Of the last answer, while the next is on its way: else the chips and the list would jump at every tap.
  const [known, setKnown] = useState(answer)
  // Setting state while rendering makes React draw this component again at once. The comparison
  // stops that from looping, and an undefined answer leaves the last one standing.
  if (answer && answer !== known) setKnown(answer)
  const { categories = [], has_uncategorized } = known ?? {}
  const counts: Record<string, number | undefined> = { ...known?.counts }

  const sellsAtProm = useConnectedChannels().includes('prom')
  // Before the first answer there are no counts to judge by, so the chips are all offered, apart
  // from the Prom one without that channel.
  const offered = FILTERS.filter(
    ([key]) => (key !== 'no_discount' || sellsAtProm) && (!known || isFilterOffered(key, known.counts, canSeeCosts())),
  )

  function handleCategory(category: string) {
    haptic()
    setCategory(category)
  }
  // The select also stays while a category is chosen that the answer no longer lists, or there
  // would be no way to clear it here.
  return (
    <>
      <div className="kx-hscroll">
        {offered.map(([key, label, tone]) => (
          <Chip key={key} data-tone={tone} isOn={key === asked.filter} onPress={() => setFilter(key)}>
            {label} {known && (counts[key] ?? 0)}
          </Chip>
        ))}
      </div>
      {(categories.length > 0 || has_uncategorized || asked.category) && (
        <select
          className="ph-input"
          aria-label="Категорія"
          value={asked.category}
          onChange={(event) => handleCategory(event.target.value)}
        >
          <option value="">Усі категорії</option>
          {categories.map((name) => (
            <option key={name}>{name}</option>
          ))}
          {has_uncategorized && <option value="__none__">Без категорії</option>}
        </select>
      )}
    </>
  )
}
