import { useContext, useEffect, useId, useRef, useState } from 'react'
import { isSameValue, merged } from '@/core/merged'
import { DraftContext } from './editor/draft'

/** Keeps the shop editor open while this card holds something unsaved. The answer tells it so ahead of the next render. */
function useUnsavedCard(isUnsaved: boolean): (isUnsaved: boolean) => void {
  const draft = useContext(DraftContext)
  const id = useId()
  useEffect(() => {
    draft?.noteUnsaved(id, isUnsaved)
    return () => draft?.noteUnsaved(id, false)
  }, [draft, id, isUnsaved])
  return (now) => draft?.noteUnsaved(id, now)
}

type Texts<Name extends string> = Readonly<Record<Name, string>>

const differ = <Name extends string>(texts: Texts<Name>, saved: Texts<Name>) =>
  (Object.keys(texts) as Name[]).some((name) => texts[name].trim() !== saved[name].trim())

/** The texts of a card that saves them by itself. What nobody has touched follows what is stored. */
export function useCardTexts<Name extends string>(stored: Texts<Name>) {
  const [texts, setTexts] = useState(stored)
  const [saved, setSaved] = useState(stored)
  const [known, setKnown] = useState(stored)
  if (!isSameValue(known, stored)) {
    const { value, conflicts } = merged(saved, texts, stored)
    setKnown(stored)
    setTexts(value)
    // What a colleague has changed too keeps its beginning: by that the save knows that it has to ask.
    setSaved({ ...stored, ...Object.fromEntries(conflicts.map((name) => [name, saved[name]])) })
  }
  const latest = useRef(texts)
  latest.current = texts
  const isUnsaved = differ(texts, saved)
  const noteUnsaved = useUnsavedCard(isUnsaved)

  return {
    texts,
    /** What stood in the fields before anything was typed. */
    saved,
    isUnsaved,
    field: (name: Name) => ({
      value: texts[name],
      onChange: (text: string) => setTexts((known) => ({ ...known, [name]: text })),
    }),
    /**
     * These texts have arrived. `shown`: what takes the place of some: nothing for a secret, or a colleague's text that
     * was chosen over one's own. What was typed meanwhile stays.
     */
    markSaved: (shown: Partial<Texts<Name>> = {}) => {
      const left: Texts<Name> = { ...texts, ...shown }
      const now: Record<Name, string> = { ...latest.current }
      for (const name of Object.keys(shown) as Name[]) if (now[name] === texts[name]) now[name] = left[name]
      setTexts(now)
      setSaved(left)
      // At once: the editor decides now whether it may close.
      noteUnsaved(differ(now, left))
    },
  }
}
