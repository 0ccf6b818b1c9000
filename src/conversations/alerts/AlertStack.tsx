/*
 * Keeps and draws a short stack of alert cards. `useAlertCards` holds the list for its caller, who
 * adds to it and hands the whole object to `AlertStack`, which draws the cards and removes those
 * clicked or closed. Cards also go by themselves, after their time or when they have grown old in
 * a hidden tab.
 */
import { type CSSProperties, useEffect } from 'react'
import { HOUR } from '@/core/durations'
import { useBriefState } from '@/core/useBriefState'
import './alerts.css'

interface AlertCard {
  color: string
  source: string
  shop: string | null
  title: string
  text: string | null
  onOpen: () => void
}
const MOST_CARDS = 5
const NEWS_MS = HOUR
const NONE: readonly (AlertCard & { key: number; at: number })[] = []
/**
 * Counted for the whole module, so keys do not repeat, neither within a stack nor between the two
 * kinds.
 */
let lastKey = 0

/** The cards go once they have been seen for `lifeMs` since the last change of their list. */
export function useAlertCards(lifeMs: number) {
  const [cards, setCards] = useBriefState(NONE, lifeMs)
  useEffect(() => {
    // What has waited for its reader overnight is no news in the morning.
    const isOld = ({ at }: { at: number }) => Date.now() - at > NEWS_MS
    // Gives back the same array when nothing is old. A filtered copy would count as a change of
    // the list and start the cards' time anew.
    const dropOld = () => setCards((shown) => (shown.some(isOld) ? shown.filter((card) => !isOld(card)) : shown))
    document.addEventListener('visibilitychange', dropOld)
    return () => document.removeEventListener('visibilitychange', dropOld)
  }, [setCards])

  // The newest go last and push out the oldest: three shown and four fresh make seven, and the
  // first two drop. Of more than five fresh ones, the first five are taken.
  function add(fresh: AlertCard[]) {
    const keyed = fresh.slice(0, MOST_CARDS).map((card) => ({ ...card, key: ++lastKey, at: Date.now() }))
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
              // Removed before opening, so the card is gone even if `onOpen` fails or leads away.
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
