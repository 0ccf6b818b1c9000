import type { IncomingHttpHeaders } from 'node:http'
import { hasEntryKey } from '../core/entryKey'
import { outsideAddress, outsideForm } from '../core/outside'
import { refuse } from '../core/refusal'
import { allLinks, type DropperLinkFacts, tellDropper } from './linkFacts'

const KEY = 'dropper-telegram'

/** Where the dropper's button leads: not everybody can open the played Telegram. */
export const telegramAddress = (account: number, { name }: DropperLinkFacts, headers: IncomingHttpHeaders) =>
  hasEntryKey(headers) ? outsideAddress(account, KEY, `Оберіть «${name}» і натисніть «Старт»`) : ''

export const telegramForm = outsideForm({
  key: KEY,
  title: 'Дропер підключає Telegram',
  button: 'Старт',
  fields: {
    link: { label: 'Дропер', options: (store) => allLinks(store).map(({ id, name }) => ({ value: id, label: name })) },
    chat: { label: 'Його Telegram', initial: '@dropper' },
  },
  act({ store, values, at }) {
    const link = store.dropperLink.get(Number(values.link)) ?? refuse(404, 'Посилання не знайдено')
    store.dropperLink.put({ ...link, telegram_chat: values.chat || refuse(400, 'Вкажіть Telegram') })
    tellDropper(store, link.id, 'Сповіщення підключено: ТТН, отримання, відмови й виплати приходитимуть сюди', at)
    return `Telegram дропера «${link.name}» підключено`
  },
})
