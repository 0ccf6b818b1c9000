/*
 * Signs a shop in to a personal Telegram account in steps: phone number, code, then the cloud
 * password if Telegram asks for one. The step on show is derived from the account status the
 * server reports, not from a local counter, so a reload resumes at the same step. Each press sends
 * one request through connectionsData, and the reread status then picks the next form.
 */
import type { ShopRecord } from '@/core/shop'
import { useCardTexts } from '@/shops/cardTexts'
import { ActionButton, DisconnectButton, pressMainButton, useCardWrite } from '@/shops/cardWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { ConnectedState } from './cardParts'
import { disconnectTelegramPersonal, sendTelegramCode, signInToTelegram, useTelegramPersonal } from './connectionsData'

export function TelegramPersonalAccount({ shop }: { shop: ShopRecord }) {
  const { data, error } = useTelegramPersonal(shop.id)
  // All three fields live in one set of texts for the whole sign-in, which lets the phone survive
  // a change of step. It starts as the shop's own phone, or '' where there is none.
  const { texts, field, markSaved } = useCardTexts({ phone: shop.phone ?? '', code: '', password: '' })
  const write = useCardWrite()
  // Covers loading, a failed first read and a server that doesn't offer this route: the block is
  // absent but for a possible error.
  if (!data?.available) return <ErrorNote error={error} isStill />

  const { account } = data
  // False also when there is no account yet, in which case the last branch below asks for the
  // phone.
  const needsPassword = account?.status === 'password_needed'
  // Builds a press handler. The code and password are blanked only after the work succeeds, so a
  // mistyped code stays to be corrected; the phone isn't touched. Sending a code again blanks them
  // too, as an older code is of no more use in the field.
  const run = (action: string, work: () => Promise<unknown>) => () =>
    write.run(action, () => work().then(() => markSaved({ code: '', password: '' })))
  // Sends exactly one proof, chosen by the current status: at 'password_needed' the password alone
  // goes out, since the code had its turn in the step before.
  const signIn = () => signInToTelegram(shop.id, needsPassword ? { password: texts.password } : { code: texts.code })

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the fields
    <div className="contact-block" data-fields onKeyDown={pressMainButton}>
      <h5>Особистий Telegram</h5>
      {account?.status === 'active' ? (
        <>
          <ConnectedState title={account.name ? `Підключено · ${account.name}` : 'Підключено'}>
            Особисті переписки йдуть у Чати, відповідаєте з Kordyx від свого імені — без обмеження в 24 год.
          </ConnectedState>
          <div className="shop-actions">
            <DisconnectButton
              write={write}
              label="Відʼєднати"
              busyLabel="..."
              question="Відʼєднати особистий Telegram? Нові повідомлення перестануть приходити, сесія Kordyx зникне з «Пристроїв» у Telegram."
              disconnect={() => disconnectTelegramPersonal(shop.id)}
            />
          </div>
        </>
      ) : account && (needsPassword || account.status === 'code_sent') ? (
        <>
          {needsPassword ? (
            <TextField
              {...field('password')}
              key="password"
              label="У вас увімкнено хмарний пароль Telegram — введіть його. Kordyx пароль не зберігає."
              type="password"
              autoComplete="current-password"
              placeholder="Хмарний пароль"
            />
          ) : (
            <TextField
              {...field('code')}
              key="code"
              label={`Telegram надіслав код у застосунок на ${account.phone} (чат «Telegram»). Введіть його тут.`}
              inputMode="numeric"
              autoComplete="one-time-code"
              placeholder="Код"
            />
          )}
          <div className="shop-actions">
            <ActionButton
              write={write}
              action="sign-in"
              label="Увійти"
              busyLabel="..."
              onPress={run('sign-in', signIn)}
            />
            <ActionButton
              write={write}
              action="code"
              look="plain"
              label="Надіслати код ще раз"
              busyLabel="..."
              onPress={run('code', () => sendTelegramCode(shop.id, account.phone))}
            />
          </div>
        </>
      ) : (
        <>
          <p className="shop-hint">
            Переписки з вашого Telegram — у Чатах Kordyx (через офіційний API Telegram). Вкажіть номер з кодом країни,
            напр. <b>+380</b>…
          </p>
          {account?.error && <p className="shop-warning">{account.error}</p>}
          <div className="shop-key">
            <TextField
              {...field('phone')}
              label="Номер у Telegram"
              type="tel"
              autoComplete="tel"
              placeholder="+380 XX XXX XX XX"
            />
            <ActionButton
              write={write}
              action="code"
              label="Надіслати код"
              busyLabel="..."
              disabled={!texts.phone.trim()}
              onPress={run('code', () => sendTelegramCode(shop.id, texts.phone))}
            />
          </div>
        </>
      )}
      <ErrorNote error={write.error} />
      <p className="shop-hint">
        Лише нові повідомлення й поки лише текст. Не розсилайте однакове багатьом незнайомим — Telegram може обмежити
        акаунт.
      </p>
    </div>
  )
}
