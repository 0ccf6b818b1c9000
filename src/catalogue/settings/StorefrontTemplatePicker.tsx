import { Check } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { DEFAULT_TEMPLATE, type StorefrontSettings } from '../storefront'
import { Outcome } from './BlockForm'
import { saveTemplate } from './settingsData'

export function StorefrontTemplatePicker({ template, templates }: Pick<StorefrontSettings, 'template' | 'templates'>) {
  const { write, isBusy, isRunning, error } = useWrite({ otherwise: 'Не вдалося зберегти' })
  const chosen = template || DEFAULT_TEMPLATE
  if (!templates?.length) return null
  return (
    <div className="sfs-form">
      <h2>Шаблон вітрини</h2>
      <div className="sfs-templates">
        {templates.map(({ key, name, desc, swatch: [ground, card, accent] }) => (
          <button
            key={key}
            type="button"
            aria-pressed={key === chosen}
            disabled={isBusy}
            onClick={() => key !== chosen && write(() => saveTemplate(key), { key })}
          >
            <span className="sfs-swatch">
              <i style={{ background: ground }} />
              <i style={{ background: card }} />
              <i style={{ background: accent }} />
            </span>
            <b>
              {name}
              {isRunning(key) ? ' …' : key === chosen && <Check size={14} strokeWidth={2.4} />}
            </b>
            <small>{desc}</small>
          </button>
        ))}
      </div>
      <Outcome error={error} />
    </div>
  )
}
