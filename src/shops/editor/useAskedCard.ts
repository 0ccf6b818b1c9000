import { useEffect, useState } from 'react'
import type { ShopEditorFocus } from '@/core/events'
import type { ShopRecord } from '@/core/shop'

/** Card keys and the titles by which the cards are found on the page. */
const CARDS = {
  prom: { key: 'prom', title: 'Prom.ua', opens: true },
  rozetka: { key: 'rozetka', title: 'Розетка', opens: true },
  horoshop: { key: 'horoshop', title: 'Horoshop', opens: true },
  np: { key: 'np', title: 'Нова Пошта', opens: true },
  rz_delivery: { key: 'rz_delivery', title: 'ROZETKA Delivery', opens: true },
  ukrposhta: { key: 'ukrposhta', title: 'Укрпошта', opens: true },
  ukrposhta_sender: { key: 'ukrposhta_sender', title: 'Укрпошта — відправник', opens: true },
  meest: { key: 'meest', title: 'Meest ПОШТА', opens: false },
  telegram: { key: 'telegram', title: 'Telegram', opens: true },
  sms: { key: 'sms', title: 'SMS · TurboSMS або SMS-fly', opens: true },
  acquiring: { key: 'mono_acquire', title: 'Прийом платежів · Monobank Acquiring', opens: true },
  bank: { key: 'mono', title: 'Monobank · надходження', opens: false },
  fees: { key: 'fees', title: 'Тарифи для прибутку', opens: true },
  requisites: { key: 'requisites', title: 'Реквізити для оплати', opens: true },
}

function cardOf(focus: ShopEditorFocus | null, shop: ShopRecord | null) {
  if (!focus) return null
  if (focus === 'market') return shop?.has_prom ? CARDS.rozetka : CARDS.prom
  return Object.hasOwn(CARDS, focus) ? CARDS[focus] : null
}

/** After the opening movement, else the card would be looked for where it no longer is. */
const SETTLED_MS = 420

/** Scrolls to the card that the editor was opened for; returns the key of the one to open. */
export function useAskedCard(focus: ShopEditorFocus | null, shop: ShopRecord | null): string | null {
  const [asked, setAsked] = useState({ focus, card: cardOf(focus, shop) })
  if (asked.focus !== focus) setAsked({ focus, card: cardOf(focus, shop) })
  const title = asked.card?.title

  useEffect(() => {
    if (!title) return
    const timer = setTimeout(() => {
      const card = document.querySelector(`.shop-editor [data-shop-card="${title}"]`)
      card?.scrollIntoView({ behavior: 'smooth', block: 'center' })
    }, SETTLED_MS)
    return () => clearTimeout(timer)
  }, [title])

  return asked.card?.opens ? asked.card.key : null
}
