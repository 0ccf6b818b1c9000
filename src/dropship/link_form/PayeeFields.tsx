import { useEffect } from 'react'
import { useShops } from '@/core/shop'
import { plainIban } from '@/core/taxCodes'
import { digitsOf, SAMPLE_RECEIVER } from '@/payments/paymentLink'
import { useIbanTemplates } from '@/payments/paymentLinkData'
import { TextField } from '@/ui_kit/Field'
import type { PayProps } from './DropperLinkFields'
import { payeeOptions } from './linkDraft'

/** Where the dropper pays. Mounted only while he has to. */
export function PayeeFields({ pay, setPay }: PayProps) {
  const { shops } = useShops()
  const saved = useIbanTemplates()
  const options = payeeOptions(shops ?? [], saved.data?.items ?? [])

  // Until both lists are here, one account may only seem to be the only one.
  const isOnlyOne = shops && !saved.isLoading && options.length === 1
  const { iban = '', name = '', code = '' } = (isOnlyOne && options[0]) || {}
  useEffect(() => {
    if (!iban) return
    setPay((typed) =>
      typed.pay_iban || typed.pay_card
        ? typed
        : { ...typed, pay_iban: iban, pay_recipient: typed.pay_recipient || name, pay_code: typed.pay_code || code },
    )
  }, [iban, name, code, setPay])

  return (
    <>
      {options.length > 0 && (
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Реквізити з ФОПа</span>
          <div className="drop-chips">
            {options.map(({ name, iban, code }) => (
              <button
                key={iban}
                type="button"
                className="drop-chip"
                title={`${name} · ${iban}`}
                aria-pressed={plainIban(iban) === plainIban(pay.pay_iban)}
                onClick={() => setPay({ ...pay, pay_iban: iban, pay_recipient: name, pay_code: code || pay.pay_code })}
              >
                {name || 'ФОП'} · …{plainIban(iban).slice(-4)}
              </button>
            ))}
          </div>
        </div>
      )}
      <TextField
        label="IBAN"
        placeholder="UA00 0000 0000 0000 0000 0000 000"
        isMono
        value={pay.pay_iban}
        onChange={(pay_iban) => setPay({ ...pay, pay_iban })}
      />
      <TextField
        label="Номер картки"
        placeholder="0000 0000 0000 0000"
        inputMode="numeric"
        isMono
        value={pay.pay_card}
        onChange={(pay_card) => setPay({ ...pay, pay_card })}
      />
      <TextField
        label="ЄДРПОУ або РНОКПП отримувача"
        placeholder="8 або 10 цифр — для кнопки «Оплатити в банку» у дропера"
        inputMode="numeric"
        value={pay.pay_code}
        onChange={(typed) => setPay({ ...pay, pay_code: digitsOf(typed).slice(0, 10) })}
      />
      <TextField
        label="Отримувач (ПІБ або ФОП)"
        placeholder={SAMPLE_RECEIVER}
        hint="Достатньо IBAN або картки. Дропер побачить суму й реквізити після замовлення. Коли гроші прийдуть — у «Дропшипінг» натисніть «Оплату отримано — створити ТТН»."
        value={pay.pay_recipient}
        onChange={(pay_recipient) => setPay({ ...pay, pay_recipient })}
      />
    </>
  )
}
