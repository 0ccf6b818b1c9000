import { byStatus } from '@/core/api/failures'
import { useChoice } from '@/core/api/useChoices'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { ShopCardProps } from '../cards'
import { mayChangeIssuer, type PromIssuer } from '../promReceipts'
import { savePromReceipts } from '../shopsData'

const TITLE = 'Хто пробиває чеки за Пром-оплату й «Оплату частинами»'
const ISSUERS = [
  ['kordyx', 'Kordyx через цю касу'],
  ['prom', 'Сам Prom'],
] as const satisfies [PromIssuer, string][]
const EXPLAINED = {
  prom: 'Prom сам пробиває чек на ваш ФОП — лише якщо в кабінеті Prom підключена ваша каса (Маркет Prom → Вчасно.Каса або Checkbox, автоматичний режим). Kordyx другий чек не видає й не показує такі замовлення в «Чекають чек». Якщо каси в Prom немає — замовлення лишаться без чека.',
  kordyx:
    'Чек видає Kordyx через касу вище (автоматизація «Чек одразу, щойно зʼявилась ТТН» або вручну з «Чекають чек»). Якщо ваша каса вже підключена в Маркеті Prom і сама пробиває такі чеки — оберіть «Сам Prom», інакше буде два чеки.',
}

/** Two receipts for one payment are a fine, none is one too: it is always exactly one of the two. */
export function PromPayReceiptsChoice({ shop, onChanged }: ShopCardProps) {
  const issuer = useChoice<PromIssuer>(
    `prom-receipts:${shop.id}`,
    shop.prom_pay_receipt_by_prom ? 'prom' : 'kordyx',
    (chosen) => savePromReceipts(shop.id, chosen === 'prom'),
    { otherwise: byStatus },
  )
  return (
    <div className="shop-box">
      <b>{TITLE}</b>
      <GlassSeg
        size="sm"
        ariaLabel={TITLE}
        options={ISSUERS}
        value={issuer.value}
        onChange={async (chosen) =>
          chosen !== issuer.value &&
          (await mayChangeIssuer(shop, chosen)) &&
          (await issuer.choose(chosen)) &&
          onChanged()
        }
      />
      <p className="shop-hint">{EXPLAINED[issuer.value]}</p>
      <ErrorNote error={issuer.error} />
    </div>
  )
}
