/*
 * Renders the form in which a seller checks and corrects the brief of a promo video. Pick rows and
 * text inputs share one set of field props, which field() builds from the brief for one named
 * entry. No draft is held here: each change goes through wizard.edit, and the new value returns in
 * the brief prop. The suggestions come from wizard.options, which may still be undefined, so the
 * form has to work without them. The two buttons at the end ask the wizard for approaches or for a
 * fresh fill.
 */
import type { ReactNode } from 'react'
import { Button } from '@/ui_kit/Button'
import type { Choice, MotionBrief } from '../generation'
import { Field, Group, Tick } from '../hub/parts'
import type { BriefWizard } from './useBriefWizard'

interface FieldProps {
  label: string
  hint?: string
  value: string
  isSuggested?: boolean
  onChange: (value: string) => void
}
/**
 * A missing available counts as true. The why text is shown only as the tooltip of a disabled
 * chip, so it may be set on items that can be picked.
 */
type Item = Choice & { detail?: string; available?: boolean; why?: string }

/**
 * The pressed chip is the one whose key equals value, so a value that matches no item leaves the
 * whole row unpressed. Children follow the chips, which is how the free-text input gets into the
 * same group.
 */
const BriefPickField = ({
  label,
  hint,
  value,
  isSuggested,
  onChange,
  items = [],
  children,
}: FieldProps & { items?: Item[]; children?: ReactNode }) => (
  <Group label={label} note={isSuggested && <span data-ink="accent">підказка ШІ</span>}>
    {hint && <small>{hint}</small>}
    <div className="ah-chips">
      {items.map(({ key, label: text, detail, available = true, why }) => (
        <button
          key={key}
          type="button"
          aria-pressed={key === value}
          disabled={!available}
          title={available ? undefined : why}
          onClick={() => onChange(key)}
        >
          {text} {detail && <small>{detail}</small>}
        </button>
      ))}
    </div>
    {children}
  </Group>
)

/**
 * The text serves as both key and label, so a picked chip stores the text itself. Keys must be
 * unique for React, hence the Set; empty texts are dropped. For example, ['a', '', 'a'] gives one
 * item.
 */
const asItems = (texts: string[] = []) =>
  [...new Set(texts)].filter(Boolean).map((text) => ({ key: text, label: text }))

/**
 * Chips and input write to the same value: typing a text equal to a chip presses that chip. The
 * maxLength limits typing only; a longer suggestion is still stored whole when its chip is
 * clicked.
 */
const BriefChoiceField = ({
  texts,
  maxLength = 140,
  ...field
}: FieldProps & { texts?: string[]; maxLength?: number }) => (
  <BriefPickField {...field} items={asItems(texts)}>
    <input
      className="ah-input"
      aria-label={field.label}
      maxLength={maxLength}
      placeholder="або напишіть свій варіант"
      value={field.value}
      onChange={({ target }) => field.onChange(target.value)}
    />
  </BriefPickField>
)

const ADDRESSES = ['ти', 'ви'].map((key) => ({ key, label: `на «${key}»` }))

export function MotionBriefStep({
  brief,
  wizard,
  isBusy,
}: {
  brief: MotionBrief
  wizard: BriefWizard
  isBusy: boolean
}) {
  const { options, format_recommended: advice, edit } = wizard
  // Must be spread before a custom onChange, since the later prop wins; buyer and benefit rely on
  // that. A missing entry becomes '', which keeps the inputs controlled and presses the proof chip
  // with the empty key. The AI mark goes away after an edit because wizard.edit removes the
  // changed names from ai_suggested.
  const field = (name: Exclude<keyof MotionBrief, 'brand_ok' | 'ai_suggested'>, isMarkable = true) => ({
    value: brief[name] ?? '',
    isSuggested: isMarkable && brief.ai_suggested?.includes(name),
    onChange: (value: string) => edit({ [name]: value }),
  })
  // Runs for a chip and for each typed letter alike. A buyer that matches a suggestion brings its
  // form of address along; other text leaves the current address as it is. Both go in one edit
  // call.
  const chooseBuyer = (buyer: string) =>
    edit({ buyer, address: options?.buyer.find(({ label }) => label === buyer)?.address ?? brief.address })
  // Uses || where the address uses ??, so a suggested benefit with an empty proof also keeps the
  // proof already in the brief.
  const chooseBenefit = (benefit: string) =>
    edit({ benefit, proof: options?.benefit.find(({ text }) => text === benefit)?.proof || brief.proof })
  // The automatic choice is always first and carries the advised label when there is one. An
  // 'auto' entry in the options is filtered out, or two chips would share a key.
  const formats = [
    { key: 'auto', label: advice?.label ? `Авто · ${advice.label}` : 'Авто' },
    ...(options?.format ?? [])
      .filter(({ key }) => key !== 'auto')
      .map((format) => ({ ...format, why: 'Потрібна справжня стара ціна' })),
  ]
  // A benefit of spaces alone counts as empty. This one flag both disables the request for
  // approaches and shows the hint that explains why.
  const hasBenefit = Boolean(brief.benefit?.trim())

  return (
    <>
      <p className="ah-hint">
        Ми вже заповнили бриф з даних товару. Перевірте і поправте, що не так, — це ~40 секунд. Від брифа залежить, кому
        і про що говорить ролик.
      </p>
      <div className="ah-brief">
        <BriefChoiceField
          label="Хто купує"
          hint="Одна людина, до якої звертається ролик"
          maxLength={60}
          texts={options?.buyer.map(({ label }) => label)}
          {...field('buyer')}
          onChange={chooseBuyer}
        />
        <BriefPickField label="Звертання" items={ADDRESSES} {...field('address', false)} />
        <BriefChoiceField
          label="Ситуація"
          hint="Де і коли покупцю потрібен товар"
          texts={options?.situation}
          {...field('situation')}
        />
        <BriefChoiceField label="Біль" hint="Що його дратує без товару" texts={options?.pain} {...field('pain')} />
        <BriefChoiceField
          label="Головна вигода"
          hint="Одна — на ній тримається весь ролик. Краще те, що відрізняє саме ваш товар"
          texts={options?.benefit.map(({ text }) => text)}
          {...field('benefit')}
          onChange={chooseBenefit}
        />
        <BriefPickField
          label="Доказ"
          hint="Лише перевірений факт з картки чи сторінки виробника — покажемо дрібним написом"
          items={[{ key: '', label: 'Без доказу' }, ...asItems(options?.proof.map(({ text }) => text))]}
          {...field('proof')}
        />
        <BriefPickField
          label="Пропозиція"
          hint="Лише те, що зараз правда в картці товару"
          items={options?.offer}
          {...field('offer', false)}
        />
        <BriefPickField label="Настрій" items={options?.mood} {...field('mood')} />
      </div>
      <BriefPickField
        label="Формат"
        hint={
          advice?.reason ? `ШІ радить «${advice.label}»: ${advice.reason}` : 'Авто — шаблон під найсильніший підхід'
        }
        items={formats}
        {...field('format', false)}
      />
      <details>
        <summary>Додатково — необовʼязково</summary>
        <div className="ah-brief">
          <Field label="Обовʼязково сказати">
            <input
              className="ah-input"
              maxLength={120}
              placeholder="напр. «працює з айфоном і андроїдом»"
              value={brief.must_say}
              onChange={({ target }) => edit({ must_say: target.value })}
            />
          </Field>
          <Field label="Не згадувати">
            <input
              className="ah-input"
              maxLength={160}
              placeholder="через кому: «водонепроникний, гарантія»"
              value={brief.must_avoid}
              onChange={({ target }) => edit({ must_avoid: target.value })}
            />
          </Field>
          <Tick checked={brief.brand_ok} onChange={(brand_ok) => edit({ brand_ok })}>
            Можна називати бренд голосом (у вас оригінал)
          </Tick>
        </div>
      </details>
      <div className="ah-row">
        <Button size="lg" kind="primary" isBusy={isBusy} disabled={!hasBenefit} onClick={() => wizard.askAngles([])}>
          Показати 3 підходи
        </Button>
        <Button size="lg" onClick={wizard.prefill}>
          Заповнити заново
        </Button>
        {!hasBenefit && <span className="ah-hint">Вкажіть головну вигоду</span>}
      </div>
    </>
  )
}
