import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { TAB, useUnsaved } from '@/core/unsaved'
import { IconButton } from '@/ui_kit/IconButton'

type Specs = Record<string, string>

export function withNewSpec(specs: Specs): Specs {
  let number = Object.keys(specs).length + 1
  while (`Властивість ${number}` in specs) number++
  return { ...specs, [`Властивість ${number}`]: '' }
}

/** A name counts when its field is left: on its way there it may pass through another one's. */
export function SpecsEditor({ specs, onChange }: { specs: Specs; onChange: (specs: Specs) => void }) {
  const [typed, setTyped] = useState<{ of: string; text: string } | null>(null)
  useUnsaved(typed !== null && typed.text !== typed.of, TAB)
  // A renamed row keeps its first key, and with it the focus that has just moved to its value.
  const [rowKeys, setRowKeys] = useState<ReadonlyMap<string, string>>(new Map())
  const keyOf = (name: string) => rowKeys.get(name) ?? name
  const without = (name: string) => Object.fromEntries(Object.entries(specs).filter(([other]) => other !== name))

  function handleRename(name: string, value: string) {
    const newName = typed?.text.trim()
    setTyped(null)
    if (!newName || newName === name) return
    setRowKeys(new Map(rowKeys).set(newName, keyOf(name)).set(name, `${keyOf(name)}\n${rowKeys.size}`))
    onChange({ ...without(name), [newName]: value })
  }

  return (
    <div className="ai-specs">
      {Object.entries(specs).map(([name, value]) => (
        <div key={keyOf(name)}>
          <input
            className="lg-input"
            title={name}
            aria-label="Назва характеристики"
            data-kept
            // The name that a new one is given only keeps its place.
            data-replaced={/^Властивість \d+$/.test(name) || undefined}
            value={typed?.of === name ? typed.text : name}
            onChange={({ target }) => setTyped({ of: name, text: target.value })}
            onBlur={() => handleRename(name, value)}
          />
          <input
            className="lg-input"
            title={value}
            aria-label={name}
            value={value}
            onChange={({ target }) => onChange({ ...specs, [name]: target.value })}
          />
          <IconButton
            icon={Trash2}
            isDanger
            title="Видалити"
            aria-label="Видалити характеристику"
            onClick={() => onChange(without(name))}
          />
        </div>
      ))}
    </div>
  )
}
