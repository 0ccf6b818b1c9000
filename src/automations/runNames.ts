/*
 * Names the automations that act on an order, for presets and shop routines alike, and tells which
 * routine keys are among them. The type leaves out two routines, and isRunning checks the same
 * thing at run time by looking for the key in the table of names.
 */
import type { PresetKey } from './records'
import type { RoutineKey } from './shopRoutines'

/** Those that do something about an order. The others only change what these do. */
export type RunningRoutine = Exclude<RoutineKey, 'defer_return' | 'prom_pay_receipt'>

/**
 * defer_return and prom_pay_receipt have no name below, so they give false; after a true the key
 * can index RUN_NAMES without a cast.
 */
export const isRunning = (key: RoutineKey): key is RunningRoutine => key in RUN_NAMES

/** What the journal calls the standard automations. */
export const RUN_NAMES: Readonly<Record<PresetKey | RunningRoutine, string>> = {
  buyer_ttn: 'Номер ТТН покупцю',
  arrived_3d: 'Нагадування забрати посилку',
  prepay_qr: 'Передоплата по QR',
  thanks: 'Подяка за замовлення',
  refused_alert: 'Сповіщення про відмову',
  returned_alert: 'Сповіщення про повернення',
  canceled_alert: 'Сповіщення про скасування',
  auto_ttn: 'Автоматична ТТН',
  auto_accept: 'Автоприйняття замовлення',
  ttn_status: '«Прийнято» після ТТН',
  sms_ttn: 'Номер ТТН у SMS',
  paid_ttn: 'Чек оплаченого замовлення з ТТН',
  delivered_prom: 'Закриття замовлення і відгук',
  receipt_prom: 'Чек після отримання (Prom)',
  delivered_roz: 'Чек після отримання (Розетка)',
  delivered_other: 'Чек після отримання (Епіцентр і Kasta)',
  delivered_manual: 'Чек після отримання (ручні замовлення)',
}
