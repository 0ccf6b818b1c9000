import { field } from '../core/fields'
import { refuse, route } from '../core/route'

/** The name that the labels of an article carry, by its SKU. It goes to no marketplace. */
interface PrintNameFacts {
  id: string
  print_name: string
}
declare module '../core/facts' {
  interface Facts {
    printName: PrintNameFacts
  }
}

export default [
  route('GET /api/print-name', { right: 'member', query: { sku: field.exact().default('') } }, ({ query, store }) => ({
    print_name: store.printName.get(query.sku)?.print_name ?? '',
  })),
  route(
    'PUT /api/print-name',
    { right: 'member', body: { sku: field.exact().default(''), print_name: field.cut(500) } },
    ({ body, store }) => {
      const { sku, print_name } = body
      if (!sku) return refuse(400, 'Вкажіть артикул')
      if (print_name) store.printName.put({ id: sku, print_name })
      else store.printName.remove(sku)
      return { ok: true }
    },
  ),
]
