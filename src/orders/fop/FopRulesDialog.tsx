import { ArrowUp, Route, Trash2 } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { readProblemText } from '@/core/api/readProblemText'
import { useWrite } from '@/core/api/useWrite'
import { type ShopRecord, startingShop } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import type { FopRoutingRule } from '../order'
import { addFopRule, deleteFopRule, raiseFopRule, useFopRules } from '../orderData'
import { RULE_CONDITIONS, type RuleCondition, ruleText, shopName } from './fopRules'
import './fop.css'

interface Props {
  shops: readonly Pick<ShopRecord, 'id' | 'name' | 'is_active'>[]
}

/** By which rules orders find the ФОП that ships them. */
export default function FopRulesDialog({ open, onClose, ...rules }: Props & { open: boolean; onClose: () => void }) {
  return (
    <ThemedPortal>
      <LiquidGlassModal open={open} onClose={onClose} maxWidth={620}>
        <LGHeader
          icon={Route}
          title="Правила вибору ФОПа"
          subtitle="Спрацьовує перше правило, що підійшло. Ручний вибір у картці й замовлення з ТТН чи чеком не змінюються."
          onClose={onClose}
        />
        <Rules {...rules} />
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

type Draft = Pick<FopRoutingRule, 'marketplace' | 'delivery' | 'payment' | 'category'>
const BLANK: Draft = { marketplace: '', delivery: '', payment: '', category: '' }
const CAPTIONS: readonly (readonly [RuleCondition, string])[] = [
  ['marketplace', 'Майданчик'],
  ['delivery', 'Доставка'],
  ['payment', 'Оплата'],
]

function Rules({ shops }: Props) {
  const { data, error, mutate } = useFopRules()
  const [draft, setDraft] = useState(BLANK)
  const [chosenId, setShopId] = useState<number>()
  const shopId = chosenId ?? startingShop(shops)?.id
  const { isBusy, failure, write } = useWrite()
  const rules = data?.items ?? []

  async function handleAdd(event: FormEvent) {
    event.preventDefault()
    if (shopId && (await write(() => addFopRule({ ...draft, shop_id: shopId })))) setDraft(BLANK)
  }

  return (
    <div className="ofop-rules">
      {!data && !error && <p>Завантаження…</p>}
      {!data && error && (
        <ReadProblem onRetry={mutate}>Не вдалося завантажити правила: {readProblemText(error)}</ReadProblem>
      )}
      {data && rules.length === 0 && (
        <p>Правил ще немає. Наприклад: оплата «На рахунок» → перший ФОП, «Післяплата» → другий.</p>
      )}
      <AccountFieldset isBusy={isBusy}>
        {rules.length > 0 && (
          <ol>
            {rules.map((rule, index) => (
              <li key={rule.id}>
                <span>{index + 1}</span>
                <div>
                  {ruleText(rule)}
                  <b> → {shopName(rule.shop_id, shops)}</b>
                </div>
                {index > 0 && (
                  <button
                    type="button"
                    className="lg-close"
                    title="Підняти правило"
                    aria-label="Підняти правило"
                    onClick={() => write(() => raiseFopRule(rule.id))}
                  >
                    <ArrowUp size={14} aria-hidden="true" />
                  </button>
                )}
                <button
                  type="button"
                  className="lg-close"
                  title="Видалити правило"
                  aria-label="Видалити правило"
                  onClick={() =>
                    write(() => deleteFopRule(rule.id), {
                      asks: {
                        title: `Видалити правило «${ruleText(rule) || 'Усі замовлення'} → ${shopName(rule.shop_id, shops)}»?`,
                        text: 'Нові замовлення без ТТН і чека одразу отримають ФОП за іншими правилами.',
                        verb: 'Видалити',
                        isDanger: true,
                      },
                    })
                  }
                >
                  <Trash2 size={14} aria-hidden="true" />
                </button>
              </li>
            ))}
          </ol>
        )}
        {/* After the category comes the ФОП: an Enter there would give its orders to the first one. */}
        <form onSubmit={handleAdd} onKeyDown={enterGoesOn}>
          {CAPTIONS.map(([name, caption]) => (
            <select
              key={name}
              className="kx-input"
              aria-label={caption}
              value={draft[name]}
              onChange={({ target }) => setDraft({ ...draft, [name]: target.value })}
            >
              {RULE_CONDITIONS[name].map(([value, label]) => (
                <option key={value} value={value}>
                  {label}
                </option>
              ))}
            </select>
          ))}
          <input
            className="kx-input"
            aria-label="Категорія або назва товару"
            placeholder="Категорія чи назва містить…"
            maxLength={80}
            value={draft.category}
            onChange={({ target }) => setDraft({ ...draft, category: target.value })}
          />
          <select
            className="kx-input"
            aria-label="ФОП"
            value={shopId}
            onChange={({ target }) => setShopId(Number(target.value))}
          >
            {shops.map(({ id, name }) => (
              <option key={id} value={id}>
                → {shortFop(name)}
              </option>
            ))}
          </select>
          <Button type="submit" kind="primary" disabled={!shopId}>
            Додати правило
          </Button>
        </form>
      </AccountFieldset>
      <ErrorNote error={failure} />
      <p>
        Платять покупці, як і раніше, ФОПу, у кабінеті якого зроблено замовлення. Замовлення, за які вже надійшли гроші,
        правила не чіпають.
      </p>
    </div>
  )
}
