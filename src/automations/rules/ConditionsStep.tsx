/*
 * Edits the conditions that narrow a rule to certain orders. A rule without any starts as one line
 * with a button, and the full set of rows appears once the button is pressed, or at once if
 * something is already set. Each row reports its own fields, which are merged into the rule's
 * conditions before they go up. The only state kept here is whether the rows are open.
 */
import { useState } from 'react'
import { optionsOf } from '@/core/collections'
import { useShops } from '@/core/shop'
import { hasRatingFilter } from '../describe'
import { BuyerRatingCondition } from '../options/BuyerRatingCondition'
import { ChooseOne, ChooseSome, NumberInput, OptionRow } from '../parts/pieces'
import { MARKETPLACE_OPTIONS, PAYMENT_CONDITIONS, type RuleConditions } from '../rule'
import { activeShops } from '../shopRoutines'
import type { StepProps } from './edits'

export function ConditionsStep({ rule: { conditions }, onChange }: StepProps) {
  const { marketplaces, shop_ids, min_sum, max_sum, payment, buyer, no_ttn = false } = conditions
  // An emptied choice is [] and has the length 0, so it does not count as a condition, nor does a
  // sum of null. rating, no_rating and carriers are not in this list; hasRatingFilter is asked as
  // well on the next line.
  const isNarrowed = [marketplaces?.length, shop_ids?.length, min_sum, max_sum, payment, buyer, no_ttn].some(Boolean)
  // Read at the first render only, and nothing sets it back to false: clearing the last condition
  // leaves the rows open under the person's hands.
  const [isOpen, setOpen] = useState(isNarrowed || hasRatingFilter(conditions))
  const { shops } = useShops()
  // With shops 1 and 2 active and a rule kept to 2 and 7, the choices are 1, 2 and 7. Until shops
  // is there, gone stays empty, so that a shop is not taken for a missing one merely because the
  // list has not come yet.
  const active = activeShops(shops)
  // One that is switched off, deleted or not this person's is offered too: else nobody could see what the rule is kept
  // to, nor free it.
  const gone = shop_ids?.filter((id) => shops && !active.some((shop) => shop.id === id)) ?? []
  // Searches all shops, not just the active ones, so one that is switched off but still listed
  // keeps its name; otherwise 7 is shown as "ФОП #7".
  const nameOf = (id: number) => shops?.find((shop) => shop.id === id)?.name ?? `ФОП #${id}`
  // Rows pass only what they change, so the old conditions are spread first and the new fields
  // win. Sending { min_sum: '500' } alone would hand up conditions without the chosen
  // marketplaces. BuyerRatingCondition relies on this merge too.
  const change = (fields: RuleConditions) => onChange({ conditions: { ...conditions, ...fields } })
  if (!isOpen)
    return (
      <div className="auto-line">
        Для всіх
        <button type="button" className="kx-chip" onClick={() => setOpen(true)}>
          Додати умову
        </button>
      </div>
    )
  // The shop row is drawn only if there is something to choose: two active shops, or a kept one
  // that is no longer active. An emptied sum is stored as null, not as '', and so means no limit.
  return (
    <>
      <OptionRow caption="Майданчик">
        <ChooseSome<string>
          options={optionsOf(MARKETPLACE_OPTIONS)}
          chosen={marketplaces}
          onChange={(keys) => change({ marketplaces: keys })}
        />
      </OptionRow>
      {(active.length > 1 || gone.length > 0) && (
        <OptionRow caption="ФОП">
          <ChooseSome
            options={[...active.map(({ id }) => id), ...gone].map((id) => [id, nameOf(id)] as const)}
            chosen={shop_ids}
            onChange={(ids) => change({ shop_ids: ids })}
          />
        </OptionRow>
      )}
      <OptionRow caption="Сума, грн">
        <NumberInput
          label="Сума від"
          before="від"
          placeholder="0"
          value={min_sum}
          onChange={(sum) => change({ min_sum: sum || null })}
        />
        <NumberInput
          label="Сума до"
          before="до"
          placeholder="без меж"
          value={max_sum}
          onChange={(sum) => change({ max_sum: sum || null })}
        />
      </OptionRow>
      <OptionRow caption="Оплата">
        <ChooseOne<RuleConditions['payment']>
          options={[[null, 'Будь-яка'], ...optionsOf(PAYMENT_CONDITIONS)]}
          value={payment ?? null}
          onChange={(key) => change({ payment: key })}
        />
      </OptionRow>
      <BuyerRatingCondition withLow conditions={conditions} onChange={change} />
      <OptionRow caption="ТТН" note={no_ttn && 'Перевіряю в момент дії: якщо ТТН уже створили — дію пропущу'}>
        <ChooseOne<boolean>
          options={[
            [false, 'Не важливо'],
            [true, 'Ще без ТТН'],
          ]}
          value={no_ttn}
          onChange={(isWithout) => change({ no_ttn: isWithout })}
        />
      </OptionRow>
      <p className="kx-hint">Нічого не обрано в рядку — значить «усі».</p>
    </>
  )
}
