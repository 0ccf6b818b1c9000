/*
 * Shows the Horoshop connection of a shop as a card, and a dialog to check, save or end it. The
 * card opens the dialog, which keeps its fields as plain texts and turns them into a request body
 * with accessOf. All three actions go through `act`, so they share one running state, one error
 * and one way of reporting a lost connection. Saving and disconnecting end in `finish`, which
 * closes the dialog and tells the parent; a check leaves it open and shows a note.
 */
import { Check, Store } from 'lucide-react'
import { useState } from 'react'
import type { ShopRecord } from '@/core/shop'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { saveForm } from '@/ui_kit/saveForm'
import { useClosing } from '@/ui_kit/useClosing'
import { ConnectionCard } from '../ConnectionCard'
import type { ShopCardProps } from '../cards'
import { useCardTexts } from '../cardTexts'
import { ActionButton, pressMainButton, useCardWrite } from '../cardWrite'
import { asNoConnection } from '../noConnection'
import type { HoroshopAccess } from '../shopsContract'
import { checkHoroshop, connectHoroshop, disconnectHoroshop, shopPart } from '../shopsData'

export function HoroshopCard({ shop, onChanged }: ShopCardProps) {
  // The dialog is mounted only while this is true, so each opening starts from the shop's current
  // values, with no note or error left over.
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <ConnectionCard
        brand="horoshop"
        title="Horoshop"
        subtitle="Сайт на Horoshop — замовлення, статуси, залишки"
        isConnected={shop.has_horoshop}
        summary={shop.has_horoshop ? `${shop.horoshop_domain ?? ''} · пароль збережено` : 'Не налаштовано'}
        expandLabel={shop.has_horoshop ? 'Змінити' : 'Підключити'}
        onExpand={() => setOpen(true)}
      />
      {isOpen && <HoroshopDialog shop={shop} onChanged={onChanged} onClosed={() => setOpen(false)} />}
    </>
  )
}

/**
 * The password is blank even when one is stored. The same function gives the dialog its first
 * texts and serves shopPart as the reader of the shop's record, so both sides have the same keys.
 */
const storedTexts = (shop: ShopRecord) => ({
  domain: shop.horoshop_domain ?? '',
  login: shop.horoshop_login ?? '',
  password: '',
  warehouse: shop.horoshop_warehouse ?? '',
})
const NAMES = { domain: 'Домен сайту', login: 'Логін адміністратора', warehouse: 'Склад для залишків' }
/**
 * An empty password becomes null, which keeps the stored one, and an empty warehouse becomes null,
 * which stops the stock. So " myshop.com.ua " with no password gives `domain: 'myshop.com.ua',
 * password: null`. The password isn't trimmed, since spaces may belong to it.
 */
const accessOf = (texts: ReturnType<typeof storedTexts>): HoroshopAccess => ({
  domain: texts.domain.trim(),
  login: texts.login.trim(),
  password: texts.password || null,
  warehouse: texts.warehouse.trim() || null,
})

interface DialogProps extends ShopCardProps {
  onClosed: () => void
}
function HoroshopDialog({ shop, onChanged, onClosed }: DialogProps) {
  const { texts, saved, field, isUnsaved, markSaved } = useCardTexts(storedTexts(shop))
  const { isOpen, close } = useClosing(onClosed)
  const [note, setNote] = useState('')
  // One state serves the three buttons: while any action runs, the whole dialog counts as busy.
  const write = useCardWrite()
  const access = accessOf(texts)
  // A first connection needs a password; later an empty one is allowed, because null then keeps
  // what is stored.
  const isReady = Boolean(access.domain && access.login && (access.password || shop.has_horoshop))

  // `action` must match the `action` of the button that starts it. asNoConnection always throws
  // again, so a failure still reaches `write.run`, and whatever follows the request inside `work`
  // is skipped.
  const act = (action: string, work: () => Promise<unknown>) => {
    setNote('')
    void write.run(action, () => work().catch(asNoConnection), 'Не вдалось — перевірте домен, логін і пароль')
  }
  const check = () =>
    act('check', async () => {
      // This sends what is typed now, saved or not. An answer with an empty message still counts
      // as success and gets the default note.
      const { message } = await checkHoroshop(shop.id, access)
      setNote(message || 'Доступ є')
    })
  // The blank password comes last in the spread, so it wins over one in `stored`, and the typed
  // password doesn't stay behind as an unsaved change. The texts are marked as saved before
  // closing, because `isDirty` depends on them.
  const finish = (stored: Partial<typeof texts> = {}) => {
    markSaved({ ...stored, password: '' })
    close()
    onChanged()
  }
  const save = () =>
    act('save', async () => {
      // saveForm gets both the texts last marked as saved and those typed since. The body is built
      // from the `now` it hands over, not from `access`, so what is sent is what saveForm settled
      // on.
      const form = { opened: saved, typed: texts, names: NAMES }
      const { whole } = await saveForm(shopPart('horoshop', shop.id, storedTexts), form, (now) =>
        connectHoroshop(shop.id, accessOf(now)),
      )
      finish(whole)
    })
  // Declining returns before anything is sent. `finish` runs only after the request succeeded, so
  // a failed one leaves the dialog open with its error.
  const disconnect = () => {
    if (!confirm('Відключити Horoshop? Замовлення, що вже в Kordyx, лишаться.')) return
    act('end', () => disconnectHoroshop(shop.id).then(() => finish()))
  }
  return (
    <LiquidGlassModal
      open={isOpen}
      onClose={close}
      isDirty={isUnsaved}
      isBusy={write.running !== null}
      maxWidth={520}
      zIndex={1300}
    >
      <LGHeader
        icon={Store}
        title="Horoshop"
        subtitle="Замовлення з сайту в Kordyx, статуси й залишки — на сайт"
        onClose={close}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears what bubbles up from the fields */}
      <div className="lg-body shop-dialog kx-glass-scope" data-fields data-kept onKeyDown={pressMainButton}>
        <p className="shop-hint">
          В адмінці сайту → «Налаштування» → «Адміни» створіть окремого адміністратора для Kordyx (не використовуйте
          свій основний вхід) і впишіть його логін і пароль нижче. Доступ до API дає тариф Horoshop PRO або вищий.
        </p>
        <div className="shop-pair">
          <TextField {...field('domain')} label="Домен сайту" placeholder="myshop.com.ua" />
          <TextField {...field('login')} label="Логін адміністратора" autoCapitalize="off" placeholder="kordyx" />
        </div>
        <TextField
          {...field('password')}
          label="Пароль"
          type="password"
          autoComplete="new-password"
          placeholder={shop.has_horoshop ? 'збережено — впишіть, лише щоб змінити' : 'пароль цього адміністратора'}
        />
        <TextField {...field('warehouse')} label="Склад для залишків (необовʼязково)" placeholder="office" />
        <p className="shop-hint">
          Щоб залишки Складу Kordyx ішли на сайт за артикулом, на сайті має бути ввімкнено «Облік залишків на складах».
          Впишіть «Назву для синхронізації» складу з адмінки. Порожньо — залишки на сайт не надсилаємо.
        </p>
        <ErrorNote error={write.error} />
        {note && (
          <output className="shop-good">
            <Check size={14} strokeWidth={2.4} />
            {note}
          </output>
        )}
        <div className="shop-actions" data-end>
          {shop.has_horoshop && (
            <ActionButton
              write={write}
              action="end"
              label="Відключити"
              busyLabel="Відключаю…"
              look="danger"
              onPress={disconnect}
            />
          )}
          <ActionButton
            write={write}
            action="check"
            label="Перевірити"
            busyLabel="Перевіряю…"
            look="plain"
            disabled={!isReady}
            onPress={check}
          />
          <ActionButton write={write} action="save" label="Зберегти" disabled={!isReady} onPress={save} />
        </div>
      </div>
    </LiquidGlassModal>
  )
}
