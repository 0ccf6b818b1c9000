import type { InstagramCommentRecord } from '@/conversations/instagram'
import { INSTAGRAM_SITE } from '@/core/outside'
import type { Store } from '../core/facts'

export type IgCommentFacts = Omit<
  InstagramCommentRecord,
  'shop_name' | 'can_private_reply' | 'private_reply_deadline' | 'private_reply_reason'
>
declare module '../core/facts' {
  interface Facts {
    igComment: IgCommentFacts
  }
}

type NewComment = Pick<IgCommentFacts, 'shop_id' | 'author_username' | 'text'> & Partial<IgCommentFacts>

/** A buyer comments on the post that shows this article. */
export function receiveComment(store: Store, known: NewComment, sku: string, at: string): IgCommentFacts {
  const good = store.stock.get(sku)
  return store.igComment.put({
    id: store.igComment.nextId(),
    commented_at: at,
    is_read: false,
    hidden: false,
    media_type: 'IMAGE',
    media_caption: good ? `${good.name} — уже в наявності` : null,
    media_thumb: good?.image_url || null,
    media_permalink: `${INSTAGRAM_SITE}/${store.shop.get(known.shop_id)?.ig_username ?? ''}`,
    reply_text: null,
    replied_at: null,
    private_reply_at: null,
    private_thread_id: null,
    ...known,
  })
}
