import { getActiveShopId } from './api/browserSession'
import { showToast } from './events'

/**
 * What was just made for another ФОП than the one on screen may be missing from the list there: without a word it would be
 * made again. `isListed` looks.
 */
export async function tellIfHidden(title: string, shopId: number, isListed: () => Promise<boolean>) {
  const isOfShown = [0, shopId].includes(Number(getActiveShopId()))
  if (isOfShown || (await isListed().catch(() => true))) return
  const text = 'Він належить іншому ФОПу, ніж обраний зараз. Щоб побачити його тут, перемкніть ФОП.'
  showToast({ ok: true, title, text })
}
