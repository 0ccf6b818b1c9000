import { createContext, useContext, useSyncExternalStore } from 'react'
import type { ShopRecord } from '@/core/shop'
import { type CardWrite, useCardWrite } from '../cardWrite'
import { useShopDraft } from './draft'

interface EditorPlace {
  /** null: the shop is still to be created. */
  shop: ShopRecord | null
  /** The footer's save, which also creates the shop. */
  saveAll: () => void
  isSavingAll: boolean
  /** Called after each save of a card. */
  onSaved: () => void
  /** Sender, city and branch of Nova Poshta. */
  openNpSettings: () => void
  /** The same after the key was saved: no waybill can be made before the sender is chosen. */
  goOnToSender: () => void
}
export const EditorContext = createContext<EditorPlace | null>(null)
export function useEditor(): EditorPlace {
  const place = useContext(EditorContext)
  if (!place) throw new Error('This belongs into the shop editor')
  return place
}

/** Writes of the editor's own cards and its footer share one error text: the latest failure's, where it happened. */
export function useEditorWrite(writer: string): CardWrite {
  const draft = useShopDraft()
  const write = useCardWrite()
  const isLatest = useSyncExternalStore(draft.subscribe, () => draft.lastWriter === writer)
  return {
    ...write,
    error: isLatest ? write.error : null,
    run: (...work) => {
      draft.beginWrite(writer)
      return write.run(...work)
    },
    setError: (text) => {
      draft.beginWrite(writer)
      write.setError(text)
    },
  }
}
