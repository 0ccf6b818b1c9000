/*
 * Edits a member's rights as one form value that the parent owns; nothing is stored here. Each
 * control reports a function from the old form to the new one. Choosing a preset role replaces the
 * rights, and changing a single right by hand turns the role into the custom one, so a role's name
 * never stays on rights that were altered here. The shop scope stands apart from roles: it
 * survives a change of role and does not change the role itself.
 */
import { FINANCE_FIELDS, MEMBER_SECTIONS } from '@/core/access'
import { toggled } from '@/core/collections'
import { CUSTOM_ROLE, MEMBER_ACTIONS, ROLE_PRESETS, type RolePreset, SECTION_LABELS } from '@/core/roles'
import type { FinanceField } from '@/core/session'
import { CheckLine } from '@/ui_kit/CheckLine'
import { ToggleChip } from '../SettingsRow'
import { ChoiceGroup } from '../sectionParts'
import { type MemberPermissionsForm, type NamedShop, permissionsToForm, shopLabel } from './memberRights'
import './team.css'

/**
 * `Object.keys` is typed as plain strings, so the cast restores the field names. The chips follow
 * the order of `FINANCE_FIELDS`.
 */
const FIGURES = Object.keys(FINANCE_FIELDS) as FinanceField[]

interface Props {
  value: MemberPermissionsForm
  /**
   * Takes a function, not a finished form, so that the parent can apply it to its newest state;
   * NewMemberForm does this inside its state setter.
   */
  onChange: (change: (form: MemberPermissionsForm) => MemberPermissionsForm) => void
  shops: readonly NamedShop[]
}
export function MemberRightsEditor({ value, onChange, shops }: Props) {
  // `role` comes last in the spread, so it wins over whatever role the form or the change holds.
  const changeByHand = (change: Partial<MemberPermissionsForm>) =>
    onChange((form) => ({ ...form, ...change, role: CUSTOM_ROLE }))
  // A preset with rights rebuilds the form from its key and carries over only the shops. One
  // without rights has nothing to fill in: the empty change keeps the current rights and merely
  // marks the role as custom.
  function chooseRole({ key, rights }: RolePreset) {
    if (rights) onChange((form) => ({ ...permissionsToForm(undefined, key), shops: form.shops }))
    else changeByHand({})
  }
  return (
    <div className="team-rights">
      <ChoiceGroup caption="Роль">
        <div className="settings-wrap">
          {ROLE_PRESETS.map((preset) => (
            <ToggleChip key={preset.key} on={value.role === preset.key} onClick={() => chooseRole(preset)}>
              {preset.label}
            </ToggleChip>
          ))}
        </div>
      </ChoiceGroup>
      <ChoiceGroup caption="Доступні розділи">
        <div className="settings-wrap">
          {MEMBER_SECTIONS.map((key) => (
            <ToggleChip
              key={key}
              on={value.secs.includes(key)}
              onClick={() => changeByHand({ secs: toggled(value.secs, key) })}
            >
              {SECTION_LABELS[key]}
            </ToggleChip>
          ))}
        </div>
      </ChoiceGroup>
      <ChoiceGroup caption="Може">
        <div className="team-actions">
          {Object.entries(MEMBER_ACTIONS).map(([key, label]) => (
            <CheckLine
              key={key}
              checked={value.actions.includes(key)}
              onChange={() => changeByHand({ actions: toggled(value.actions, key) })}
            >
              {label}
            </CheckLine>
          ))}
        </div>
        {value.actions.length === 0 && (
          <p className="settings-quiet">
            Без галочок — щоденна робота у вибраних розділах: продає в касі, виставляє рахунки, веде задачі. Статусів,
            залишків і цін не змінює, товарів не видаляє.
          </p>
        )}
      </ChoiceGroup>
      <ChoiceGroup caption="Приховати з фінансів">
        <div className="settings-wrap">
          {FIGURES.map((key) => (
            <ToggleChip
              key={key}
              on={value.hidden.includes(key)}
              onClick={() => changeByHand({ hidden: toggled(value.hidden, key) })}
            >
              {FINANCE_FIELDS[key]}
            </ToggleChip>
          ))}
        </div>
      </ChoiceGroup>
      <MemberBankToggle on={value.bank} onChange={(bank) => changeByHand({ bank })} />
      <MemberShopScope
        shops={shops}
        value={value.shops}
        onChange={(chosen) => onChange((form) => ({ ...form, shops: chosen }))}
      />
    </div>
  )
}

/**
 * Stands alone because seeing payments also reveals the account balance, which the text has to say
 * before the box is ticked. It reports the new state itself, not a toggle.
 */
const MemberBankToggle = ({ on, onChange }: { on: boolean; onChange: (on: boolean) => void }) => (
  <ChoiceGroup caption="Банк">
    <CheckLine checked={on} onChange={onChange}>
      Бачить надходження на рахунок (Monobank, NovaPay)
      <br />
      <span className="settings-quiet">
        Кнопка «Рахунки»: хто і скільки оплатив — щоб оформити замовлення. Разом з цим видно баланс рахунку.
      </span>
    </CheckLine>
  </ChoiceGroup>
)

/**
 * An empty `value` means every shop, not none. Restricting a member therefore needs at least one
 * id in the list.
 */
interface ScopeProps {
  shops: readonly NamedShop[]
  value: number[]
  onChange: (shops: number[]) => void
}
function MemberShopScope({ shops, value, onChange }: ScopeProps) {
  // A deleted ФОП that the member is still kept to is offered too: else nobody could ever free them from it.
  const ids = [...new Set([...shops.map(({ id }) => id), ...value])]
  // With fewer than two shops there is nothing to choose, so the group is hidden, but only if the
  // member is unrestricted. With one shop and `value` [7] it stays, so that the restriction can be
  // lifted.
  if (ids.length < 2 && value.length === 0) return null
  // Builds one pill, with `next` as the whole list that a click reports. The explicit button type
  // matters: inside a form, a button without one would submit it.
  const pill = (key: number | 'all', label: string, isOn: boolean, next: number[]) => (
    <button
      key={key}
      type="button"
      className={`glass-pill team-shop ${isOn ? 'info' : 'neutral'}`}
      aria-pressed={isOn}
      onClick={() => onChange(next)}
    >
      {isOn ? `✓ ${label}` : label}
    </button>
  )
  // "Усі ФОПи" reports an empty list. Switching off the last chosen shop has the same result: [3]
  // without 3 is [], and the member sees all shops again.
  return (
    <ChoiceGroup caption="Які ФОПи бачить">
      <div className="settings-wrap">
        {pill('all', 'Усі ФОПи', value.length === 0, [])}
        {ids.map((id) => pill(id, shopLabel(shops, id), value.includes(id), toggled(value, id)))}
      </div>
      <p className="settings-quiet">
        Замовлення, чати, покупці й аналітика інших ФОПів йому не видно. Склад спільний — залишки він бачить усі.
      </p>
    </ChoiceGroup>
  )
}
