import { useState } from 'react'
import { isSameValue } from '@/core/merged'
import { selectOnEntry } from '@/ui_kit/selectOnEntry'

type TextName<Draft> = { [Name in keyof Draft]: Draft[Name] extends string ? Name : never }[keyof Draft]

/** What a form holds while it is filled in. It takes its first values once. */
export function useDraft<Draft extends object>(start: () => Draft) {
  const [first] = useState(start)
  const [draft, setDraft] = useState(first)
  const change = (part: Partial<Draft>) => setDraft((now) => ({ ...now, ...part }))
  /** `value` and `onChange` for one text. */
  const bind = (name: TextName<Draft>) => ({
    value: draft[name] as string,
    onChange: (text: string) => change({ [name]: text } as Partial<Draft>),
  })
  return {
    draft,
    /** What the form began with. */
    first,
    change,
    isDirty: !isSameValue(draft, first),
    bind,
    /** The same for a figure: what stands there gives way to what is typed. */
    bindFigure: (name: TextName<Draft>) => ({ ...bind(name), onFocus: selectOnEntry }),
  }
}
