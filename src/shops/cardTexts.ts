import { useContext, useEffect, useId, useRef, useState } from 'react'
import { isSameValue, merged } from '@/core/merged'
import { DraftContext } from './editor/draft'

/** Keeps the shop editor open while this card holds something unsaved. The answer tells it so ahead of the next render. */
export function useUnsavedCard(isUnsaved: boolean): (isUnsaved: boolean) => void {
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
    setKnown(stored)
    setTexts(merged(saved, texts, stored).value)
    setSaved(stored)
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
    /** These texts have arrived: the secrets among them leave the screen. What was typed meanwhile stays. */
    markSaved: (...secrets: Name[]) => {
      const left: Record<Name, string> = { ...texts }
      const now: Record<Name, string> = { ...latest.current }
      for (const name of secrets) {
        left[name] = ''
        if (now[name] === texts[name]) now[name] = ''
      }
      setTexts(now)
      setSaved(left)
      // At once: the editor decides now whether it may close.
      noteUnsaved(differ(now, left))
    },
  }
}
