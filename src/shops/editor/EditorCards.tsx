/*
 * Draws the editor's cards in titled groups, in the order of CARD_GROUPS, and drops a group with
 * nothing to show. An Own card gets no props, so what it needs of the editor comes through
 * context, while a Card is handed the shop and onSaved. Each waits in a Suspense of its own, so
 * one that still loads leaves the others on screen.
 */
import { memo, Suspense } from 'react'
import type { ShopRecord } from '@/core/shop'
import { IsAskedContext } from '../ConnectionCard'
import { CARD_GROUPS, SHOP_CARDS, type ShopCardEntry } from '../cards'

interface Props {
  shop: ShopRecord | null
  askedCard: string | null
  onSaved: () => void
}

export const EditorCards = memo(function EditorCards({ shop, askedCard, onSaved }: Props) {
  // A new shop (null) gets the Own cards alone, and isShown is not asked, as it needs a record.
  // For a stored shop isShown decides, and an entry without it is shown.
  const shown = SHOP_CARDS.filter((entry) => ('Own' in entry || shop) && (!shop || (entry.isShown?.(shop) ?? true)))
  const groups = Object.entries(CARD_GROUPS)
    .map(([key, title]) => ({ key, title, cards: shown.filter((entry) => entry.group === key) }))
    .filter(({ cards }) => cards.length > 0)
  return (
    <div className="shop-cards">
      {groups.map(({ key, title, cards }) => (
        <section key={key} className="shop-cards-group" aria-label={title}>
          <h3>{title}</h3>
          {cards.map((entry) => (
            <Slot key={entry.key} entry={entry} shop={shop} isAsked={entry.key === askedCard} onSaved={onSaved} />
          ))}
        </section>
      ))}
    </div>
  )
})

interface SlotProps {
  entry: ShopCardEntry
  shop: ShopRecord | null
  isAsked: boolean
  onSaved: () => void
}
const Slot = memo(function Slot({ entry, shop, isAsked, onSaved }: SlotProps) {
  return (
    <IsAskedContext value={isAsked}>
      <Suspense fallback={<div className="ov-skel shop-card-waiting" />}>
        {'Own' in entry ? <entry.Own /> : shop && <entry.Card shop={shop} onChanged={onSaved} />}
      </Suspense>
    </IsAskedContext>
  )
})
