import { textOf } from './body'
import { refuse, route } from './route'

/** The name that the labels of an article carry, by its SKU. It goes to no marketplace. */
interface PrintNameFacts {
  id: string
  print_name: string
}
declare module './facts' {
  interface Facts {
    printName: PrintNameFacts
  }
}

export default [
  route('GET /api/print-name', ({ query, store }) => ({
    print_name: store.printName.get(query.sku ?? '')?.print_name ?? '',
  })),
  route<{ sku?: unknown; print_name?: unknown }>('PUT /api/print-name', ({ body, store }) => {
    const sku = typeof body.sku === 'string' ? body.sku : ''
    if (!sku) return refuse(400, 'Вкажіть артикул')
    const name = textOf(body.print_name, 500)
    if (name) store.printName.put({ id: sku, print_name: name })
    else store.printName.remove(sku)
    return { ok: true }
  }),
]
