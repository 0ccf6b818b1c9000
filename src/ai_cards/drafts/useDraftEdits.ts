import { type Dispatch, type SetStateAction, useMemo, useRef, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { keep, keptAt } from '@/core/unsaved'
import { changeDraft } from '../draftsData'
import type { ListingDraftRecord } from '../listingDraft'
import { changeOf, type PendingEdit } from './draftRules'

export const notSaved = (status: number) => `Не вдалося зберегти (${status})`

type Edits = Record<number, PendingEdit>
/** A refused price waits while another page is looked at. */
const KEPT = 'card-drafts'

/** What is typed into the drafts' fields, until it is saved. `editing` never changes, so rows can rest. */
export function useDraftEdits(drafts: ListingDraftRecord[], onNotice: Dispatch<SetStateAction<string>>) {
  const [edits, setEdits] = useState(() => keptAt<Edits>(KEPT) ?? {})
  const latest = useRef({ drafts, edits })
  latest.current.drafts = drafts

  const editing = useMemo(() => {
    // One save at a time: an older price must not arrive after the one that is being published.
    let lastSave: Promise<unknown> = Promise.resolve()
    const failures = new Map<number, string>()

    function put(id: number, edit: PendingEdit) {
      const { [id]: _before, ...others } = latest.current.edits
      latest.current.edits = Object.keys(edit).length > 0 ? { ...others, [id]: edit } : others
      setEdits(latest.current.edits)
      keep(KEPT, Object.keys(latest.current.edits).length > 0 ? latest.current.edits : undefined)
    }

    async function send(id: number, sent: PendingEdit | undefined): Promise<string | null> {
      const draft = latest.current.drafts.find((one) => one.id === id)
      if (!sent || !latest.current.edits[id]) return null
      try {
        if (draft) await changeDraft(id, changeOf(draft, sent))
      } catch (problem) {
        const text = errorText(problem, notSaved)
        onNotice(text)
        failures.set(id, text)
        return draft?.title ? `«${draft.title.slice(0, 40)}»: ${text}` : text
      }
      const mended = failures.get(id)
      failures.delete(id)
      onNotice((shown) => (shown === mended ? '' : shown))
      const typedMeanwhile = Object.entries(latest.current.edits[id] ?? {}).filter(
        ([name, text]) => Reflect.get(sent, name) !== text,
      )
      put(id, Object.fromEntries(typedMeanwhile))
      return null
    }

    /** Gives the failure's text, if there is one. */
    function saveDraftEdits(id: number) {
      // By its turn the next text may be half typed.
      const left = latest.current.edits[id]
      const save = lastSave.then(() => send(id, left))
      lastSave = save
      return save
    }

    return {
      type: (id: number, change: PendingEdit) => put(id, { ...latest.current.edits[id], ...change }),
      drop: (id: number) => put(id, {}),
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
