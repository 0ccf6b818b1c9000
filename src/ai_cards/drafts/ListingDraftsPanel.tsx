import { type ComponentProps, memo, useEffect } from 'react'
import { readProblemText } from '@/core/api/readProblemText'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useShops } from '@/core/shop'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { useDrafts } from '../draftsData'

const draftList = loadable(() => import('./DraftList'))

export const ListingDraftsPanel = memo(function ListingDraftsPanel(
  props: Omit<ComponentProps<typeof draftList>, 'drafts'>,
) {
  const { data, error, mutate } = useDrafts()
  const { shops, error: shopsError } = useShops()
  // Its code comes beside the drafts, not after them.
  useEffect(() => void draftList.fetch(), [])
  if (!data && error)
    return (
      <ReadProblem tone="negative" onRetry={mutate}>
        Не вдалося завантажити товари для публікації. {readProblemText(error)}
      </ReadProblem>
    )
  // Rows are pinned to the tab that they first show on, and that depends on the shops.
  return data?.items?.length && (shops || shopsError) ? (
    <LazyPart part={draftList} {...props} drafts={data.items} />
  ) : null
})
