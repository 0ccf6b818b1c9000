import { useSyncExternalStore } from 'react'
import type { PageKey } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { MORE_GROUP } from './items'

const listeners = new Set<() => void>()
const listen = (changed: () => void) => {
  listeners.add(changed)
  return () => listeners.delete(changed)
}
const isStoredOpen = () => readText('kx_side_more') !== '0'

/** The group "Ще" folds in the sidebar and the phone's drawer alike; on its own pages it always stands open. */
export function useMoreGroup(page: PageKey) {
  const isOpen = useSyncExternalStore(listen, isStoredOpen) || MORE_GROUP.items.some((item) => item.page === page)
  return {
    isOpen,
    toggle: () => {
      writeText('kx_side_more', isOpen ? '0' : '1')
      for (const changed of listeners) changed()
    },
  }
}
