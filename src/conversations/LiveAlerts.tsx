/*
 * Turns polled lists of unread chats and new orders into cards on the page and notifications of
 * the system. For each kind, `useNews` picks what has not been told yet by the rules given here,
 * and a function makes of each item a `card` and a `notice` that share one `onOpen`. News also
 * makes the threads or order lists concerned be read again. The rights are checked before a
 * component is mounted, and since the polling lives inside it, a member without the right causes
 * no requests.
 */
import { useEffect } from 'react'
import { refreshKeys } from '@/core/api/reads'
import { orderListOf } from '@/core/chosenChannels'
import { HOUR } from '@/core/durations'
import { formatUah } from '@/core/format'
import { handOff } from '@/core/handoff'
import { canSeePage } from '@/core/rights'
import { parseServerDate } from '@/core/time'
import { channelColor, channelLabel, isMarketplace } from '@/core/vocab/channels'
import { chatChannelStyle } from '@/core/vocab/chatChannels'
import type { RecentNewOrder } from '@/orders/order'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { AlertStack, useAlertCards } from './alerts/AlertStack'
import { useRecentOrders, useRecentUnread } from './alerts/alertsData'
import { showInSight } from './alerts/inSight'
import { askForNotifications, notify } from './alerts/notifications'
import { type NewsRules, useNews } from './alerts/useNews'
import { brToNewline, type RecentUnreadThread } from './chat'
import { refreshThread } from './chatsData'

/** Tells of new messages and orders on every page, and asks nothing for a member who may not see them. */
export default function LiveAlerts() {
  // `showInSight` returns its own cleanup, so unmounting removes its listener and lets go of the
  // lock by which other windows know that this one is seen.
  useEffect(showInSight, [])
  return (
    <ThemedPortal>
      <div className="alerts" aria-live="polite">
        {canSeePage('orders') && <NewOrderAlerts />}
        {canSeePage('chats') && <ChatMessageAlerts />}
      </div>
    </ThemedPortal>
  )
}

/**
 * Kept outside the component because `useNews` has the rules among its effect's dependencies. By
 * `isRecent`, a thread updated 70 minutes before the previous answer is an old one that slid into
 * the list, and one updated 50 minutes before it is news. Where `parseServerDate` gives null, the
 * time of that answer stands in and the thread passes.
 */
const CHAT_NEWS: NewsRules<RecentUnreadThread> = {
  storageKey: 'kx_chat_alert_seen_v1',
  kept: 200,
  // The time is part of the key, so a thread already told of is news again once it is updated,
  // while the same unread state polled twice is not.
  keyOf: ({ thread_id, updated_at }) => `${thread_id}:${updated_at}`,
  // The list is a short one: each thread that is read lets an older one into it.
  isRecent: ({ updated_at }, lastAnswerAt) => Number(parseServerDate(updated_at) ?? lastAnswerAt) > lastAnswerAt - HOUR,
}

/**
 * The tag holds the thread alone, without the time: a later message of the same buyer replaces the
 * earlier notification instead of adding one.
 */
function chatAlert({ thread_id, marketplace, shop_name, customer_name, preview, subject }: RecentUnreadThread) {
  const { label, rgb } = chatChannelStyle(marketplace)
  const title = customer_name || 'Покупець'
  const text = brToNewline(preview || subject)
  // A filter or search of the inbox may hide the very buyer who has written.
  const onOpen = () =>
    handOff('chats-focus', { threadId: thread_id, at: Date.now(), isPressed: true }, () => location.assign('#chats'))
  return {
    card: { color: `rgb(${rgb})`, source: label, shop: shop_name, title, text, onOpen },
    notice: {
      title: `${shop_name || 'Kordyx'} · ${title}`,
      body: text || `Нове повідомлення · ${label}`,
      tag: `kx_chat_${thread_id}`,
      onOpen,
    },
  }
}

function ChatMessageAlerts() {
  const alerts = useAlertCards(9_000)
  // `useNews` calls this only with threads to tell, so permission is never asked for without a
  // message at hand. Cards are added whatever the permission is.
  useNews(useRecentUnread(), CHAT_NEWS, (threads) => {
    const fresh = threads.map(chatAlert)
    notify(fresh.map(({ notice }) => notice))
    askForNotifications()
    alerts.add(fresh.map(({ card }) => card))
    for (const { thread_id } of threads) void refreshThread(thread_id)
  })
  return <AlertStack kind="chats" alerts={alerts} />
}

/** A marketplace gives no number twice; shops that number their orders themselves do. */
const orderAlertKey = ({ order_id, marketplace, shop_name }: RecentNewOrder) =>
  isMarketplace(marketplace) ? String(order_id) : [marketplace, shop_name, order_id].join(':')
/**
 * Needs no `isRecent`: the read behind it asks for the orders of the last 60 minutes, so old ones
 * do not slide in as threads can.
 */
const ORDER_NEWS: NewsRules<RecentNewOrder> = {
  storageKey: 'kx_order_alert_seen_v1',
  kept: 300,
  keyOf: orderAlertKey,
}

/**
 * The tag is built on the same key as the news, so two shops that both have an order 15 do not
 * replace each other's notification.
 */
function orderAlert(order: RecentNewOrder) {
  const { order_id, marketplace, shop_name, client, amount } = order
  const title = `#${order_id} · ${client}`
  // Compared with null, not for truth, so an amount of 0 is formatted too. Without an amount, the
  // notification's body is the title alone.
  const text = amount === null ? null : formatUah(amount, { unit: 'грн' })
  const source = `Нове замовлення · ${channelLabel(marketplace)}`
  // The list on the screen may be another marketplace's, or filtered.
  const onOpen = () =>
    handOff('open-order', { q: String(order_id) }, () => location.assign(`#orders/${orderListOf(marketplace)}`))
  return {
    card: { color: channelColor(marketplace), source, shop: shop_name, title, text, onOpen },
    notice: {
      title: `Нове замовлення · ${shop_name || 'Kordyx'}`,
      body: text ? `${title} · ${text}` : title,
      tag: `kx_order_${orderAlertKey(order)}`,
      onOpen,
    },
  }
}

function NewOrderAlerts() {
  const alerts = useAlertCards(10_000)
  useNews(useRecentOrders(), ORDER_NEWS, (orders) => {
    void refreshKeys('/api/orders/list', '/api/orders/summary')
    const fresh = orders.map(orderAlert)
    notify(fresh.map(({ notice }) => notice))
    alerts.add(fresh.map(({ card }) => card))
  })
  return <AlertStack kind="orders" alerts={alerts} />
}
