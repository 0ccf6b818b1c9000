import { localToday } from '@/core/time'
import type { PdfJob } from '@/ui_kit/pdfTabs'
import { npLabelJob, readRozetkaLabels, readUkrposhtaLabel } from '../carrierLabelData'
import { type PickListRecord, type PickOrderRecord, pickedOrders } from '../pickList'

/** Which waybills can be printed from here, and why the others can't. */
export function pickLabels(list: PickListRecord) {
  const orders = pickedOrders(list)
  const withTtn = orders.filter(({ ttn }) => ttn)
  const printable = withTtn.filter(({ print, up_uuid }) => print && (print !== 'up' || up_uuid))
  return { printable, withoutTtn: orders.length - withTtn.length, elsewhere: withTtn.length - printable.length }
}

const distinct = (texts: string[]) => [...new Set(texts)]

/** One file for Nova Poshta, one for each ФОП of Rozetka Delivery, one for each Ukrposhta parcel. */
export function labelJobs(printable: readonly PickOrderRecord[]): PdfJob[] {
  const day = localToday()
  const of = (print: PickOrderRecord['print']) => printable.filter((order) => order.print === print)
  const np = distinct(of('np').map(({ ttn }) => ttn))
  const shops = [...new Set(of('rd').map(({ shop_id }) => shop_id))]
  return [
    ...(np.length > 0 ? [{ ...npLabelJob(np), title: `Нова Пошта · ${np.length} ТТН` }] : []),
    ...shops.map((shop) => {
      const ttns = distinct(of('rd').flatMap(({ shop_id, ttn }) => (shop_id === shop ? ttn : [])))
      return {
        title: `ROZETKA Delivery · ${ttns.length} ТТН`,
        name: `rz-shop${shop}-${day}.pdf`,
        load: () => readRozetkaLabels(shop, ttns),
      }
    }),
    ...distinct(of('up').flatMap(({ up_uuid }) => up_uuid ?? [])).map((uuid) => ({
      title: 'Укрпошта · наклейка',
      name: `ukrposhta-${day}.pdf`,
      load: () => readUkrposhtaLabel(uuid),
    })),
  ]
}
