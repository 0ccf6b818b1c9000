import { rereadOrder, resyncOrder } from '@/orders/orderData'
import { rzdWaybills } from './rzdProgress'
import { readRzdNumber, refreshWaybills } from './waybillData'

export const { makeRzdWaybill, useRzdProgress, awaitRzdNumber, isRzdNumberAwaited } = rzdWaybills({
  reread: rereadOrder,
  refresh: refreshWaybills,
  resync: resyncOrder,
  readNumber: readRzdNumber,
})
