import { useState } from 'react'
import { isSameValue } from '@/core/merged'

type TextName<Draft> = { [Name in keyof Draft]: Draft[Name] extends string ? Name : never }[keyof Draft]

/** What a form holds while it is filled in. It takes its first values once. */
export function useDraft<Draft extends object>(start: () => Draft) {
  const [first] = useState(start)
  const [draft, setDraft] = useState(first)
  const change = (part: Partial<Draft>) => setDraft((now) => ({ ...now, ...part }))
  return {
    draft,
    /** What the form began with. */
    first,
    change,
    isDirty: !isSameValue(draft, first),
    /** `value` and `onChange` for one text. */
    bind: (name: TextName<Draft>) => ({
      value: draft[name] as string,
      onChange: (text: string) => change({ [name]: text } as Partial<Draft>),
    }),
  }
}
