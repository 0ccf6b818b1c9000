import { type Dispatch, type SetStateAction, useMemo, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { readKept, writeKept } from '@/core/kept'
import { saveForm } from '@/ui_kit/saveForm'
import { changeDraft, draftIn } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { changeOf, type DraftEdit, OFFER_NAMES, offerFields, type PendingEdit } from './draftRules'

export const notSaved = (status: number) => `Не вдалося зберегти (${status})`

type Edits = Record<number, DraftEdit>
/** A refused price waits while another page is looked at. */
const KEPT = 'card-drafts'

/** What is typed into the drafts' fields, until it is saved. `editing` never changes, so rows can rest. */
export function useDraftEdits(drafts: ListingDraftRecord[], onNotice: Dispatch<SetStateAction<string>>) {
  const [edits, setEdits] = useState(() => readKept<Edits>(KEPT) ?? {})
  const latest = useRef({ drafts, edits })
  latest.current.drafts = drafts

  const editing = useMemo(() => {
    // One save at a time: an older price must not arrive after the one that is being published.
    let lastSave: Promise<unknown> = Promise.resolve()
    const failures = new Map<number, string>()

    function put(id: number, edit?: DraftEdit) {
      const { [id]: _before, ...others } = latest.current.edits
      latest.current.edits = edit && Object.keys(edit.typed).length > 0 ? { ...others, [id]: edit } : others
      setEdits(latest.current.edits)
      writeKept(KEPT, Object.keys(latest.current.edits).length > 0 ? latest.current.edits : undefined)
    }

    async function send(id: number, sent: PendingEdit | undefined): Promise<string | null> {
      const draft = latest.current.drafts.find((one) => one.id === id)
      let opened = latest.current.edits[id]?.opened
      if (!sent || !opened) return null
      try {
        if (draft) {
          const form = { opened, typed: { ...opened, ...changeOf(draft, sent) }, names: OFFER_NAMES }
          await saveForm(draftIn(id, offerFields), form, (_, changes) => changeDraft(id, changes))
          opened = form.typed
        }
      } catch (problem) {
        const text = errorText(problem, notSaved)
        onNotice(text)
        failures.set(id, text)
        return draft?.title ? `«${draft.title.slice(0, 40)}»: ${text}` : text
      }
      const mended = failures.get(id)
      failures.delete(id)
      onNotice((shown) => (shown === mended ? '' : shown))
      const typedMeanwhile = Object.entries(latest.current.edits[id]?.typed ?? {}).filter(
        ([name, text]) => Reflect.get(sent, name) !== text,
      )
      put(id, { opened, typed: Object.fromEntries(typedMeanwhile) })
      return null
    }

    /** Gives the failure's text, if there is one. */
    function saveDraftEdits(id: number) {
      // By its turn the next text may be half typed.
      const left = latest.current.edits[id]?.typed
      const save = lastSave.then(() => send(id, left))
      lastSave = save
      return save
    }

    return {
      type(draft: ListingDraftRecord, change: PendingEdit) {
        const { opened = offerFields(draft), typed } = latest.current.edits[draft.id] ?? {}
        put(draft.id, { opened, typed: { ...typed, ...change } })
      },
      drop: (id: number) => put(id),
      saveDraftEdits,
      /** Fails at the first draft that cannot be saved. */
      async saveAll() {
        for (const id of Object.keys(latest.current.edits)) {
          const failure = await saveDraftEdits(Number(id))
          if (failure) throw new Error(failure)
        }
      },
    }
  }, [onNotice])

  return { edits, editing }
}
export type DraftEditing = ReturnType<typeof useDraftEdits>['editing']
