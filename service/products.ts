import { route } from './route'

export default [
  /** How many products the marketplaces have brought so far. */
  route('GET /api/products/selection', ({ store, query, isShopShown }) => {
    const { shop_id, marketplace } = query
    const found = store.listing
      .all()
      .filter((one) => (shop_id ? one.shop_id === Number(shop_id) : isShopShown(one.shop_id)))
      .filter((one) => !marketplace || one.marketplace === marketplace)
    return { total: found.length }
  }),
]
