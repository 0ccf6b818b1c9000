import { useRecordChoice } from '@/core/api/useRecordChoice'
import { TagField } from '@/ui_kit/TagField'
import { useOrderTags } from '../orderData'
import { saveTags, taggedOrder } from '../orderWrites'
import './labels.css'

export function OrderTagsBlock({ orderPk, tags }: { orderPk: number; tags: string[] }) {
  const popular = useOrderTags().data?.items ?? []
  const { value, choose } = useRecordChoice(taggedOrder(orderPk), { tags }, (order) => saveTags(orderPk, order.tags), {
    lists: ['tags'],
    notice: 'Теги не збережено',
  })
  return (
    <div className="olabel">
      <span>Теги</span>
      <TagField
        isBare
        keptAs={`order-tag:${orderPk}`}
        tags={value.tags}
        suggestions={popular}
        onChange={(tags) => choose({ tags })}
      />
    </div>
  )
}
