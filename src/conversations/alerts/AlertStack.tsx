import type { CSSProperties } from 'react'
import { useBriefState } from '@/core/useBriefState'
import './alerts.css'

export interface AlertCard {
  color: string
  source: string
  shop: string | null
  title: string
  text: string | null
  onOpen: () => void
}
const MOST_CARDS = 5
const NONE: readonly (AlertCard & { key: number })[] = []
let lastKey = 0

/** The cards go `lifeMs` after the last change of their list. */
export function useAlertCards(lifeMs: number) {
  const [cards, setCards] = useBriefState(NONE, lifeMs)
  function add(fresh: AlertCard[]) {
    const keyed = fresh.slice(0, MOST_CARDS).map((card) => ({ ...card, key: ++lastKey }))
    setCards((shown) => [...shown, ...keyed].slice(-MOST_CARDS))
  }
  return { cards, add, remove: (key: number) => setCards((shown) => shown.filter((card) => card.key !== key)) }
}

interface Props {
  kind: 'chats' | 'orders'
  alerts: ReturnType<typeof useAlertCards>
}
export function AlertStack({ kind, alerts: { cards, remove } }: Props) {
  if (cards.length === 0) return null
  return (
    <div className="alert-stack" data-kind={kind} data-gb-toast={kind === 'orders' ? '1' : undefined}>
      {cards.map(({ key, color, source, shop, title, text, onOpen }) => (
        <div key={key} className="alert-card" style={{ '--source': color } as CSSProperties}>
          <button
            type="button"
            onClick={() => {
              remove(key)
              onOpen()
            }}
          >
            <small>
              <b>{source}</b> {shop && `· ${shop}`}
            </small>
            <strong>{title}</strong>
            {text && <span>{text}</span>}
          </button>
          <button type="button" aria-label="Закрити" onClick={() => remove(key)}>
            ×
          </button>
        </div>
      ))}
    </div>
  )
}
