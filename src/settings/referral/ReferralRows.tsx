/*
 * Lets the user copy the referral link, copy or change the promo code, save a payout card and
 * order a payout. Typed text lies over the record: a field shows the record until it is touched,
 * and again once its own save has gone through. Saves and payouts run through `send`, which clears
 * the old news, awaits `write` and tells the new news only on success, while failures show up as
 * `error`. Copying has its own path, because it sends nothing to the server.
 */
import { useState } from 'react'
import { useWrite, type WriteCall } from '@/core/api/useWrite'
import { copyText } from '@/core/clipboard'
import { formatUah } from '@/core/format'
import { useUnsaved } from '@/core/unsaved'
import { useBriefState } from '@/core/useBriefState'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { REFERRAL_MIN_PAYOUT, type ReferralRecord } from '../records'
import { SettingsRow } from '../SettingsRow'
import { LineInput } from '../sectionParts'
import { checkCard, requestPayout, rereadReferral, saveCard, saveCode } from './referralData'

interface News {
  text: string
  isBrief?: boolean
}

/**
 * Cleans while typing: "olena-20" becomes "OLENA20", and whatever goes past 16 characters is cut.
 * The lower limit of 4 is not enforced here.
 */
const plainCode = (typed: string) =>
  typed
    .replace(/[^a-z0-9]/gi, '')
    .toUpperCase()
    .slice(0, 16)
/**
 * "1 500 ₴" becomes "1500", and text without digits becomes an empty string, which later asks for
 * the whole balance.
 */
const digitsOf = (typed: string) => typed.replace(/\D/g, '')

export function ReferralRows({ referral }: { referral: ReferralRecord }) {
  // A field that nobody has touched follows the record: another window may have saved another card.
  const [typed, setTyped] = useState<{ code?: string; card?: string }>({})
  // A default applies to `undefined` alone. A field the user has emptied holds an empty string and
  // stays empty instead of jumping back to the saved value.
  const { code = referral.code, card = referral.payout_card ?? '' } = typed
  const [amount, setAmount] = useState('')
  // Brief news gives 1 500 as its time; other news gives a falsy value, so no time is set for it.
  const [news, setNews] = useBriefState<News | null>(null, (told) => told?.isBrief && 1_500)
  const { write, isBusy, isRunning, error, forgetFailure } = useWrite({ otherwise: 'помилка' })
  const withdrawable = referral.balance.withdrawable
  // An emptied code does not count as new, so the button then copies the saved code instead of
  // saving nothing.
  const isCodeNew = code !== '' && code !== referral.code
  // Spaces are left out on both sides: "1234 5678" equals a saved "12345678", and the save button
  // stays disabled.
  const isCardNew = card !== '' && card.replace(/\s/g, '') !== referral.payout_card?.replace(/\s/g, '')

  // A payout sum counts as unsaved work too, and `request` clears it once the payout has been
  // accepted.
  useUnsaved(isCodeNew || isCardNew || amount !== '')

  async function send(work: () => Promise<unknown>, told: News, call?: WriteCall) {
    setNews(null)
    if (await write(work, call)) setNews(told)
  }
  async function copy(text: string) {
    if (!(await copyText(text))) return
    forgetFailure()
    setNews({ text: 'Скопійовано', isBrief: true })
  }
  /** What was typed since stays. */
  const follow = (field: 'code' | 'card', sent: string) =>
    setTyped((now) => (now[field] === sent ? { ...now, [field]: undefined } : now))
  // `follow` runs only after the save has succeeded. If "ABCD" was sent and the field reads
  // "ABCDE" by then, the two differ and the newer text stays; if they are equal, the field goes
  // back to following the record.
  const handleCode = () =>
    isCodeNew
      ? send(() => saveCode(code).then(() => follow('code', code)), { text: 'Код збережено' }, { key: 'code' })
      : copy(referral.code)
  const handleCard = () =>
    send(
      () => saveCard(card).then(() => follow('card', card)),
      { text: 'Картку збережено', isBrief: true },
      { key: 'card' },
    )
  function handlePayout() {
    async function request() {
      // An untouched field shows the record, which may be out of date, so the card is compared
      // with the server's first. A mismatch throws, and the payout below is never requested. A
      // card typed here is the user's own choice and needs no such check.
      if (typed.card === undefined) await checkCard(card)
      // An empty sum is sent as null, meaning all of it, while "700" is sent as the number 700.
      // Testing the string and not the number keeps "0" a real sum of 0.
      await requestPayout(amount ? Number(amount) : null, card)
      setAmount('')
    }
    // The reread is passed along because a payout changes the balance that this row shows and
    // checks.
    void send(request, { text: 'Запит на виплату створено' }, { key: 'payout', reread: rereadReferral })
  }

  return (
    <div className="referral-rows">
      <SettingsRow label="Твоє посилання" sub="Надішли людині — після реєстрації за ним вона закріпиться за тобою.">
        <input
          className="lg-input"
          aria-label="Твоє посилання"
          readOnly
          value={referral.link}
          onFocus={({ target }) => target.select()}
        />
        <Button size="lg" onClick={() => copy(referral.link)}>
          Копіювати
        </Button>
      </SettingsRow>
      <SettingsRow label="Промокод" sub="4–16 символів, латиниця й цифри. Посилання оновиться саме.">
        <LineInput
          label="Промокод"
          className="lg-input referral-code"
          placeholder="НАПР. OLENA20"
          data-replaced
          value={code}
          onChange={(text) => setTyped({ ...typed, code: plainCode(text) })}
        />
        <Button size="lg" disabled={isCodeNew && isRunning('code')} onClick={handleCode}>
          {isCodeNew ? 'Зберегти' : 'Копіювати'}
        </Button>
      </SettingsRow>
      <SettingsRow label="Картка для виплат" sub="На неї надходять виплати.">
        <LineInput
          label="Картка для виплат"
          placeholder="0000 0000 0000 0000"
          inputMode="numeric"
          data-replaced
          value={card}
          onChange={(text) => setTyped({ ...typed, card: text })}
        />
        <Button size="lg" disabled={!isCardNew || isRunning('card')} onClick={handleCard}>
          Зберегти
        </Button>
      </SettingsRow>
      <SettingsRow
        label="Виплата"
        sub={`Доступно до виплати: ${formatUah(withdrawable)} · мінімум ${formatUah(REFERRAL_MIN_PAYOUT)}`}
        last
      >
        <LineInput
          label="Сума, ₴"
          inputMode="numeric"
          value={amount}
          onChange={(typed) => setAmount(digitsOf(typed))}
        />
        <Button size="lg" kind="primary" disabled={isBusy || withdrawable < REFERRAL_MIN_PAYOUT} onClick={handlePayout}>
          Замовити виплату
        </Button>
      </SettingsRow>
      <ErrorNote error={error} />
      <p className="referral-news" role="status">
        {news && <span ref={bringIntoView}>{news.text}</span>}
      </p>
    </div>
  )
}
