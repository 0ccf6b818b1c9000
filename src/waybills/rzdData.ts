import { rzdWaybills } from './rzdProgress'
import { readRzdNumber, WAYBILL_SOURCE } from './waybillData'

export const { createRzdWaybill, useRzdProgress, awaitRzdNumber, isRzdNumberAwaited } = rzdWaybills({
  ...WAYBILL_SOURCE,
  readNumber: readRzdNumber,
})
