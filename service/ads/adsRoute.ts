import { mayUseShop } from '@/core/access'
import { accountOf } from '../core/facts'
import type { Input, Shape } from '../core/fields'
import {
  type Agreed,
  type AgreedAnswer,
  type Route,
  type RouteCall,
  type RouteOptions,
  refuse,
  route,
} from '../core/route'
import { type AdProjectFacts, productOfProject, verdictOf } from './adFacts'

type NoFields = Record<never, never>

/**
 * A private route of the ad tools: it needs the section, and an account that they are opened to. They speak of all ФОПи
 * that this person may see: an article is advertised once, whichever of them is chosen in the header.
 */
export const adsRoute = <const Key extends string, Body extends Shape = NoFields, Query extends Shape = NoFields>(
  address: Key,
  options: Omit<RouteOptions<'ads', Body, Query, void>, 'right'> & Agreed<Key, Input<Body>, Input<Query>>,
  answer: (call: RouteCall<Input<Body>, Input<Query>>) => AgreedAnswer<Key>,
): Route =>
  route(address, { ...options, right: 'ads' }, (call) => {
    if (!call.common.account.get(accountOf(call.store))?.adshub_beta)
      refuse(403, 'Ads Hub ще не відкрито для цього акаунта')
    return answer({ ...call, isShopShown: (shop) => shop == null || mayUseShop(call.user, shop) })
  })

export function askedProject({ store, user }: RouteCall, id: unknown): AdProjectFacts {
  const project = store.adProject.get(Number(id))
  return project && mayUseShop(user, project.shop_id) ? project : refuse(404, 'Рекламу не знайдено')
}

export const askedProduct = ({ store, now }: RouteCall, project: AdProjectFacts) =>
  productOfProject(store, project, now) ?? refuse(409, 'Товар видалено')

export function productToAdvertise(call: RouteCall, projectId: number) {
  const project = askedProject(call, projectId)
  const product = askedProduct(call, project)
  if (verdictOf(project, product)?.verdict === 'prohibited') refuse(400, 'Цей товар заборонено рекламувати')
  return product
}

export const askedChoice = <T extends { key: string }>(offered: readonly T[], asked: string): T =>
  offered.find(({ key }) => key === asked) ?? refuse(400, `Такого варіанта немає: ${asked}`)

export const askedChoices = <T extends { key: string }>(offered: readonly T[], asked: readonly string[]): T[] =>
  [...new Set(asked)].map((key) => askedChoice(offered, key))
