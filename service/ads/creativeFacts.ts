import type { CreativeRecord } from '@/ads/creative'
import type { Store } from '../core/facts'
import { publishCode } from '../core/publicCodes'
import type { RouteCall } from '../core/route'
import type { PictureRecipe } from './pictures'

/** Its id is its number. */
export interface CreativeFacts extends Omit<CreativeRecord, 'code_str' | 'in_campaign'> {
  created_at: string
  /** A generated picture is drawn from this whenever it is fetched: drawing cannot wait inside a transaction. */
  recipe?: PictureRecipe
}
declare module '../core/facts' {
  interface Facts {
    creative: CreativeFacts
  }
}

export const creativeCode = (id: number) => String(id).padStart(2, '0')

export const addCreative = (store: Store, known: Omit<CreativeFacts, 'id' | 'archived' | 'created_at'>, at: string) =>
  store.creative.put({
    ...known,
    title: known.title.slice(0, 120),
    id: store.creative.nextId(),
    archived: false,
    created_at: at,
  })

declare module '../core/publicCodes' {
  interface PublicCodes {
    adPicture: number
  }
}

export function addPicture(store: Store, project_id: number, title: string, recipe: PictureRecipe, at: string) {
  const creative = addCreative(store, { kind: 'image', url: '', title, project_id, recipe }, at)
  const url = `/api/ad-pictures/${publishCode(store, 'adPicture', creative.id)}`
  return store.creative.put({ ...creative, url, thumb_url: `${url}?small=1` })
}

export const shownCreatives = ({ store, isShopShown }: RouteCall) =>
  store.creative.all().filter(({ project_id }) => {
    const project = store.adProject.get(project_id ?? 0)
    return !project || isShopShown(project.shop_id)
  })

export function creativeRecord(store: Store, creative: CreativeFacts): CreativeRecord {
  const { id, kind, url, thumb_url, title, project_id, size_bytes, archived } = creative
  const in_campaign = store.adSet
    .where('creative_id', id)
    .some(({ campaign_id }) => store.adCampaign.get(campaign_id)?.status !== 'archived')
  return { id, kind, url, thumb_url, title, project_id, size_bytes, archived, in_campaign, code_str: creativeCode(id) }
}
