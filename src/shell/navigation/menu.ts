import { useSyncExternalStore } from 'react'
import { makeHearers } from '@/core/hearers'
import type { PageKey } from '@/core/shell'
import { useHasTelephony } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import {
  isShown,
  MARKETING_GROUP,
  MENU_GROUPS,
  type MenuGroup,
  type MenuItem,
  MORE_GROUP,
  OVERVIEW,
  SERVICE_ITEMS,
} from './items'

const { listen, tell } = makeHearers()
const isStoredOpen = () => readText('kx_side_more') !== '0'

/** What this user finds in the sidebar, or in the phone's drawer. */
export function useMenu(place: 'sidebar' | 'drawer', page: PageKey) {
  const hasPhone = useHasTelephony()
  // The group "Ще" folds in both places alike; on its own pages it always stands open.
  const isOpen = useSyncExternalStore(listen, isStoredOpen) || MORE_GROUP.items.some((item) => item.page === page)
  const shown = (items: MenuItem[]) => items.filter((item) => isShown(item, place, hasPhone))
  const filled = (groups: MenuGroup[]) =>
    groups.map(({ title, items }) => ({ title, items: shown(items) })).filter(({ items }) => items.length > 0)
  return {
    overview: shown([OVERVIEW]),
    groups: filled(MENU_GROUPS),
    more: {
      title: MORE_GROUP.title,
      items: shown(MORE_GROUP.items),
      isOpen,
      toggle: () => {
        writeText('kx_side_more', isOpen ? '0' : '1')
        tell()
      },
    },
    marketing: filled([MARKETING_GROUP]),
    service: shown(SERVICE_ITEMS),
  }
}
