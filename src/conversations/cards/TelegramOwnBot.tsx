/*
 * Lets a shop connect, replace or disconnect its own Telegram bot and edit the greeting the bot
 * sends on /start. The token and the greeting are two separate sets of texts with a save each,
 * while one `write` serves all the buttons. Each write, once it succeeds, calls onChanged so that
 * the parent learns of it; what is shown as connected comes from the shop prop and not from local
 * state.
 */
import { useState } from 'react'
import { shownAddress, TELEGRAM_LINK_BASE } from '@/core/outside'
import type { ShopRecord } from '@/core/shop'
import type { ShopCardProps } from '@/shops/cards'
import { useCardTexts } from '@/shops/cardTexts'
import { ActionButton, type CardWrite, pressMainButton, useCardWrite } from '@/shops/cardWrite'
import { shopPart } from '@/shops/shopsData'
import { CopyButton } from '@/ui_kit/CopyButton'
import { TextAreaField, TextField } from '@/ui_kit/Field'
import { saveForm } from '@/ui_kit/saveForm'
import { COPIED_MS, ConnectRow, Steps } from './cardParts'
import { connectTelegramBot, disconnectTelegramBot, saveTelegramGreeting } from './connectionsData'

const TOKEN_SAMPLE = '123456789:AAH-example...'
/**
 * Serves both as the field's label and as the name saveForm gets for it, so the two can't drift
 * apart.
 */
const GREETING = 'Привітання клієнту (на /start)'
/**
 * Used for the form's first texts and for picking the greeting out of the shop record, so both
 * sides compare alike: a null greeting becomes '' in each.
 */
const greetingOf = ({ telegram_greeting }: ShopRecord) => ({ greeting: telegram_greeting ?? '' })

export function TelegramOwnBot({ shop, onChanged }: ShopCardProps) {
  const [isOpen, setOpen] = useState(false)
  // Starts empty even for a connected bot: a token typed here is a new one, and the button then
  // reads as a reconnect.
  const token = useCardTexts({ token: '' })
  const greeting = useCardTexts(greetingOf(shop))
  // Shared by connecting, disconnecting and saving the greeting, so a failed greeting shows in the
  // ErrorNote of ConnectRow at the bottom.
  const write = useCardWrite()
  const { has_telegram_bot: isConnected, telegram_bot_username: username } = shop

  async function connect() {
    // Pasted tokens often bring spaces along: ' 123:abc ' goes out as '123:abc'. The button's
    // `disabled` uses the same trim, so blanks alone can't be sent by pressing it.
    await connectTelegramBot(shop.id, token.texts.token.trim())
    // Reached only after the server accepted the token; a failed connect throws above and leaves
    // the typed token in the field for another try.
    token.markSaved({ token: '' })
    onChanged()
  }
  async function saveGreeting() {
    // Trimmed before the save, so a greeting of spaces alone becomes '', which the hint under the
    // field describes as the standard greeting.
    const typed = { greeting: greeting.texts.greeting.trim() }
    // saveForm gets both the text the form was opened with and the text typed, next to the record,
    // so it has all three to compare.
    const form = { opened: greeting.saved, typed, names: { greeting: GREETING } }
    const record = shopPart('greeting', shop.id, greetingOf)
    // The request carries the greeting saveForm passes in as `now`, not the typed one read
    // directly, and `whole` is what the form then takes as saved.
    const { whole } = await saveForm(record, form, (now) => saveTelegramGreeting(shop.id, now.greeting))
    greeting.markSaved(whole)
    onChanged()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the fields
    <div className="contact-block" data-fields onKeyDown={pressMainButton}>
      <button type="button" className="contact-toggle" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? '▾' : '▸'} Свій бот магазину (необовʼязково){isConnected && ` · @${username || '…'}`}
      </button>
      {isOpen && !isConnected && <HowToMakeBot />}
      {isOpen && isConnected && username && (
        <BotForBuyers username={username} greeting={greeting.field('greeting')} write={write} save={saveGreeting} />
      )}
      {isOpen && (
        <>
          <TextField
            {...token.field('token')}
            label="Bot HTTP token"
            isMono
            placeholder={isConnected ? 'вставити новий токен щоб перепідключити' : TOKEN_SAMPLE}
          />
          <ConnectRow
            write={write}
            label={isConnected ? 'Перепідключити' : 'Підключити'}
            busyLabel="Підключаю..."
            disabled={!token.texts.token.trim()}
            connect={connect}
            disconnect={
              isConnected && {
                label: "Від'єднати",
                question: "Від'єднати TG-бота? Нові повідомлення перестануть приходити в Kordyx.",
                // onChanged waits for the disconnect to succeed; a failure skips it and goes on to
                // the button's write.
                work: () => disconnectTelegramBot(shop.id).then(onChanged),
              }
            }
          />
        </>
      )}
    </div>
  )
}

/**
 * The greeting's texts and its save stay with the parent, so folding the section, which unmounts
 * this part, doesn't lose an unsaved greeting.
 */
interface BuyersProps {
  username: string
  greeting: { value: string; onChange: (text: string) => void }
  write: CardWrite
  save: () => Promise<void>
}
function BotForBuyers({ username, greeting, write, save }: BuyersProps) {
  const link = TELEGRAM_LINK_BASE + username
  return (
    <>
      <p className="shop-hint">Посилання для клієнтів (давай у товарах, SMS, на сайті):</p>
      <div className="shop-actions">
        <a href={link} target="_blank" rel="noreferrer">
          {shownAddress(link)}
        </a>
        <CopyButton text={link} copiedMs={COPIED_MS} />
      </div>
      <TextAreaField
        {...greeting}
        label={GREETING}
        rows={3}
        placeholder="Вітаємо! Напишіть ваше питання — менеджер відповість найближчим часом."
        hint="Порожнє поле — буде стандартне привітання. Команда /start і опис бота вже налаштовані автоматично."
      />
      <div className="shop-actions">
        <ActionButton
          write={write}
          action="greeting"
          look="plain"
          label="Зберегти привітання"
          doneLabel="Збережено ✓"
          onPress={() => write.run('greeting', save)}
        />
      </div>
      <h5>Перепідключити інший бот:</h5>
    </>
  )
}

const HowToMakeBot = () => (
  <>
    <p className="shop-hint">
      Окремий бот вашого магазину: клієнти пишуть йому за посиланням {shownAddress(TELEGRAM_LINK_BASE)}/…, повідомлення
      падають у Чати. Для особистих переписок він не потрібен — вистачає кнопки вище.
    </p>
    <Steps title="Як підключити (1 хв):">
      <p>
        1. Відкрийте <b>@BotFather</b> у Telegram
      </p>
      <p>
        2. <code>/newbot</code> → введіть назву і username (або візьміть токен готового бота)
      </p>
      <p>3. Скопіюйте HTTP API токен (виглядає як {TOKEN_SAMPLE})</p>
      <p>4. Вставте сюди → «Підключити». Команди й опис бота налаштуються автоматично.</p>
    </Steps>
  </>
)
