import { useRef } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { TagField } from '@/ui_kit/TagField'
import { saveTags, useOrderTags } from '../orderData'
import { useSent } from './useSent'
import './labels.css'

export function OrderTagsBlock({ orderPk, tags }: { orderPk: number; tags: readonly string[] }) {
  const popular = useOrderTags().data?.items ?? []
  // The whole list is sent: the next tag has to join the list that was sent last.
  const [shown, setSent, takeBack] = useSent(tags)
  const isSaving = useRef(false)

  async function save(next: readonly string[]) {
    isSaving.current = true
    setSent(next)
    try {
      await saveTags(orderPk, [...next])
      return true
    } catch (problem) {
      takeBack()
      showToast({ ok: false, title: 'Теги не збережено', text: errorText(problem) })
      return false
    } finally {
      isSaving.current = false
    }
  }
  return (
    <div className="olabel">
      <span>Теги</span>
      <TagField
        isBare
        keptAs={`order-tag:${orderPk}`}
        tags={shown}
        suggestions={popular}
        onChange={(next) => !isSaving.current && save(next)}
      />
    </div>
  )
}
