import { isValidIban, isValidTaxCode } from '@/core/taxCodes'
import {
  linkAmount,
  type PaymentLinkKind,
  type Receiver,
  type Transfer,
  typedReceiver,
  USUAL_PURPOSE,
  WRONG_IBAN,
} from '../paymentLink'

export interface LinkForm {
  kind: PaymentLinkKind
  name: string
  code: string
  iban: string
  amount: string
  purpose: string
  isRemembered: boolean
}
export const NEW_LINK_FORM: LinkForm = {
  kind: 'payment',
  name: '',
  code: '',
  iban: '',
  amount: '',
  purpose: USUAL_PURPOSE,
  isRemembered: true,
}

/** The transfer that the form describes, or the first thing that is wrong with it. */
export function transferOf(form: LinkForm): Transfer | string {
  const receiver = typedReceiver(form)
  const amount = linkAmount(form.amount)
  if (!receiver.receiver_name) return 'Вкажіть назву ФОП або компанії'
  if (!isValidIban(receiver.receiver_iban)) return WRONG_IBAN
  if (!isValidTaxCode(receiver.receiver_code)) return 'ЄДРПОУ (8 цифр) або РНОКПП (10 цифр) неправильний'
  if (amount === null) return 'Сума — число, напр. 1520 або 1520.50'
  return { ...receiver, amount, purpose: form.purpose.trim() }
}

/** Said while typing, as soon as a value is long enough to be judged. */
export const typingWarnings = ({ receiver_iban: iban, receiver_code: code }: Receiver) => ({
  iban: iban.length >= 29 && !isValidIban(iban) && 'IBAN не проходить перевірку — схоже, помилка в цифрі',
  code: [8, 10].includes(code.length) && !isValidTaxCode(code) && 'Код не проходить перевірку — перевірте цифри',
})
