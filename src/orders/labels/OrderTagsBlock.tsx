import { useSharedList } from '@/core/api/useShared'
import { TagField } from '@/ui_kit/TagField'
import { rereadOrder, saveTags, useOrderTags } from '../orderData'
import './labels.css'

export function OrderTagsBlock({ orderPk, tags }: { orderPk: number; tags: readonly string[] }) {
  const popular = useOrderTags().data?.items ?? []
  const { value, change } = useSharedList(
    {
      key: `order-tags:${orderPk}`,
      stored: tags,
      read: async () => (await rereadOrder(orderPk)).tags,
      save: (next) => saveTags(orderPk, [...next]),
    },
    { notice: 'Теги не збережено' },
  )
  return (
    <div className="olabel">
      <span>Теги</span>
      <TagField isBare keptAs={`order-tag:${orderPk}`} tags={value} suggestions={popular} onChange={change} />
    </div>
  )
}
