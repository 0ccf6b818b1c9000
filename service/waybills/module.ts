import type { Module } from '../core/module'
import { acceptSent, acceptUnheard } from './acceptSent'
import meestRoutes from './meestRoutes'
import npCabinetRoutes from './npCabinetRoutes'
import npRoutes from './npRoutes'
import numberRoutes from './numberRoutes'
import rozetkaRoutes from './rozetkaRoutes'
import { giveRozetkaNumbers } from './rozetkaWaybill'
import { carrierSeed, waybillSeed } from './seed'
import ukrposhtaRoutes from './ukrposhtaRoutes'

export default {
  routes: [...meestRoutes, ...npCabinetRoutes, ...npRoutes, ...numberRoutes, ...rozetkaRoutes, ...ukrposhtaRoutes],
  listeners: [acceptSent],
  due: [giveRozetkaNumbers, acceptUnheard],
  seeds: [waybillSeed, carrierSeed],
} satisfies Module
