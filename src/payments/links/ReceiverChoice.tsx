import type { ShopRecord } from '@/core/shop'
import { Field } from '@/ui_kit/Field'
import type { IbanTemplateRecord } from '../paymentLink'

export const OTHER_RECEIVER = 'other'
export const templateChoice = ({ id }: IbanTemplateRecord) => `tpl:${id}`

interface Props {
  shops: readonly ShopRecord[]
  templates: readonly IbanTemplateRecord[]
  value: string
  onChange: (choice: string) => void
}
export const ReceiverChoice = ({ shops, templates, value, onChange }: Props) => (
  <Field label="Від кого рахунок">
    {(control) => (
      <select {...control} className="lg-input" value={value} onChange={({ target }) => onChange(target.value)}>
        {shops.length > 0 && (
          <optgroup label="Мої ФОПи">
            {shops.map(({ id, name, legal_name }) => (
              <option key={id} value={id}>
                {legal_name === name ? name : `${legal_name} · ${name}`}
              </option>
            ))}
          </optgroup>
        )}
        {templates.length > 0 && (
          <optgroup label="Шаблони">
            {templates.map((template) => (
              <option key={template.id} value={templateChoice(template)}>
                {template.name}
              </option>
            ))}
          </optgroup>
        )}
        <option value={OTHER_RECEIVER}>Інші реквізити…</option>
      </select>
    )}
  </Field>
)
