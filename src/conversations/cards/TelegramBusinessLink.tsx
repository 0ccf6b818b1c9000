/*
 * Connects a shop's personal chats through Telegram for business. A press fetches a link from the
 * server and sends a new tab there; from then on the block counts as pending, and a timer rereads
 * the shops until the connection shows as enabled or the polls run out. The fresh state arrives
 * through useShops, so nothing has to come back from the Telegram tab.
 */
import { useEffect, useState } from 'react'
import { askEvery } from '@/core/api/askEvery'
import { NOTIFY_BOT_USERNAME } from '@/core/outside'
import { type ShopRecord, useShops } from '@/core/shop'
import { ActionButton, DisconnectButton, useCardWrite } from '@/shops/cardWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { ConnectedState } from './cardParts'
import { disconnectTelegramBusiness, rereadShops, telegramBusinessLink } from './connectionsData'

const POLL_MS = 5_000
/**
 * At 5 s apart, 36 polls cover about three minutes of waiting.
 */
const MOST_POLLS = 36

function useWaitingForTelegram(isPending: boolean) {
  useEffect(() => {
    if (!isPending) return
    let polls = 0
    const stop = askEvery(POLL_MS, () => {
      // The 36th poll stops the timer but still does its own reread. The same `stop` is the
      // effect's cleanup, so polling also ends on unmount or once isPending turns false.
      if (++polls >= MOST_POLLS) stop()
      return rereadShops()
    })
    return stop
  }, [isPending])
}

/** Is there only for a shop that has this connection; after a disconnect it stays, to make it anew. */
export function TelegramBusinessLink({ shop }: { shop: ShopRecord }) {
  // State keeps the value from the first render, so a disconnect that turns `enabled` false
  // doesn't hide the block.
  const [isOffered] = useState(shop.telegram_business?.enabled)
  // Rereads land in the shared list, so its copy wins; the prop stands in while the list isn't
  // loaded or lacks this shop.
  const state = (useShops().shops?.find(({ id }) => id === shop.id) ?? shop).telegram_business
  const [wasOpened, setOpened] = useState(false)
  const write = useCardWrite()
  // `enabled` outranks both other signs: once it is true, polling and the instructions go away
  // even if wasOpened is still true.
  const isPending = !state?.enabled && Boolean(state?.pending || wasOpened)
  const bot = state?.via === 'own' ? shop.telegram_bot_username : NOTIFY_BOT_USERNAME
  // Has to run before the early return, since hooks must be called in the same order on each
  // render.
  useWaitingForTelegram(Boolean(isOffered) && isPending)
  if (!isOffered) return null

  async function openLink() {
    // Within the press, or the browser would block it.
    const tab = window.open('', '_blank')
    try {
      const url = await telegramBusinessLink(shop.id)
      // Cut while the tab is still blank, so the page it goes to gets no handle on this one.
      // Without a tab, this window itself goes to the link.
      if (tab) tab.opener = null
      ;(tab ?? window).location.href = url
      setOpened(true)
    } catch (problem) {
      // The blank tab would otherwise stay behind; the rethrow lets write.run learn of the
      // failure.
      tab?.close()
      throw problem
    }
  }

  return (
    <div className="contact-block">
      <p className="shop-hint">
        Покупці пишуть вам в особистий Telegram — ці переписки зʼявляться в Чатах Kordyx, відповідати можна звідси від
        свого імені. Потрібен Telegram Premium.
      </p>
      {state?.enabled && (
        <ConnectedState title={state.name ? `Підключено · ${state.name}` : 'Підключено'}>
          {state.can_reply
            ? 'Нові переписки йдуть у Чати, відповідаєте з Kordyx від свого імені.'
            : 'Лише читання: у Telegram для бізнесу → Чат-боти увімкніть «Відповідати на повідомлення».'}
        </ConnectedState>
      )}
      <div className="shop-actions">
        {!state?.enabled && (
          <ActionButton
            write={write}
            action="link"
            label={isPending ? 'Відкрити Telegram ще раз' : 'Підключити Telegram'}
            busyLabel="Відкриваю Telegram..."
            onPress={() => write.run('link', openLink)}
          />
        )}
        {state?.enabled && state.via !== 'own' && (
          <DisconnectButton
            write={write}
            label="Відʼєднати"
            busyLabel="..."
            question="Відʼєднати особисті переписки? Нові перестануть приходити в Kordyx. Бота також приберіть у Telegram → Налаштування → Telegram для бізнесу → Чат-боти."
            disconnect={() => disconnectTelegramBusiness(shop.id).then(() => setOpened(false))}
          />
        )}
      </div>
      {isPending && (
        <div className="shop-note">
          <p>1. У боті @{NOTIFY_BOT_USERNAME} натисніть «Старт».</p>
          <p>
            2. Telegram на телефоні: <b>Налаштування → Telegram для бізнесу → Чат-боти</b> → впишіть @
            {NOTIFY_BOT_USERNAME} → увімкніть «Відповідати на повідомлення» → Додати.
          </p>
          <p>Статус тут оновиться сам, щойно Telegram підтвердить.</p>
        </div>
      )}
      <ErrorNote error={write.error} />
      <p className="shop-hint">
        Відповісти з Kordyx можна протягом доби після останнього повідомлення покупця. Старі переписки не підтягуються —
        лише нові.{state?.enabled && bot && ` Через @${bot}.`}
      </p>
    </div>
  )
}
