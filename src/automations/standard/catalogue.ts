import {
  AlarmClock,
  ChartColumn,
  CircleCheck,
  CircleX,
  CreditCard,
  Heart,
  ListChecks,
  type LucideIcon,
  MessageSquareText,
  MessagesSquare,
  PackageOpen,
  PackageX,
  QrCode,
  Receipt,
  RefreshCwOff,
  ShoppingBag,
  Star,
  Sunrise,
  Truck,
  Undo2,
  Wallet,
  Warehouse,
} from 'lucide-react'
import type { NotifyKey, PresetKey } from '../records'
import type { Requirement, RoutineKey } from '../shopRoutines'

interface Item<Kind, Key> {
  kind: Kind
  key: Key
  icon: LucideIcon
  title: string
  desc: string
}
export interface PresetItem extends Item<'preset', PresetKey> {
  needs?: readonly Requirement[]
}
export interface NotifyItem extends Item<'notify', NotifyKey> {
  needs?: readonly Requirement[]
}
export interface ShopItem extends Item<'shop', RoutineKey> {
  needs?: readonly Requirement[]
  /** A second switch, shown under each shop that has the first one on. */
  sub?: { key: RoutineKey; title: string; needs: readonly Requirement[] }
}
export type StandardItem = PresetItem | NotifyItem | ShopItem

interface Group {
  group: string
  hint: string
  items: readonly StandardItem[]
}

const GROUPS = [
  {
    group: 'Покупцю',
    hint: 'Kordyx сам пише покупцю в чат замовлення на Prom чи Розетці. Безкоштовно, не частіше 1 разу на добу і лише з 9:00 до 20:00.',
    items: [
      {
        kind: 'preset',
        key: 'buyer_ttn',
        icon: Truck,
        title: 'Надсилати покупцю номер ТТН',
        desc: 'Щойно посилку відправили — покупець отримує в чат номер ТТН, щоб сам відстежив доставку.',
        needs: ['prom_or_rozetka'],
      },
      {
        kind: 'preset',
        key: 'arrived_3d',
        icon: AlarmClock,
        title: 'Нагадувати забрати посилку',
        desc: 'Якщо посилка 3 дні лежить у відділенні, покупець отримує нагадування — менше відмов і повернень. Уже забрав — не пишемо.',
        needs: ['prom_or_rozetka'],
      },
      {
        kind: 'shop',
        key: 'delivered_prom',
        icon: Star,
        title: 'Після отримання — закрити замовлення і попросити відгук',
        desc: 'Prom: щойно покупець забрав посилку, замовлення само стає «Виконано», а покупцю йде посилання залишити відгук.',
        needs: ['prom'],
        sub: { key: 'receipt_prom', title: 'і видавати фіскальний чек', needs: ['fiscal'] },
      },
      {
        kind: 'shop',
        key: 'sms_ttn',
        icon: MessageSquareText,
        title: 'Надсилати номер ТТН ще й SMS',
        desc: 'Щойно в замовлення зʼявилась ТТН — покупець отримує SMS з номером. Платно, за тарифом вашого SMS-сервісу (TurboSMS або SMS-fly).',
        needs: ['sms'],
      },
      {
        kind: 'preset',
        key: 'prepay_qr',
        icon: QrCode,
        title: 'Брати передоплату з накладеного платежу по QR',
        desc: 'Нове замовлення з оплатою при отриманні — покупцю в чат іде посилання: 30%, 50% чи вся сума. Його банк сам підставляє ваші реквізити, гроші приходять прямо на ФОП без комісії. Коли оплата надійде на Monobank чи NovaPay — замовлення стане «Оплачено», а передоплата відніметься з наложки в ТТН. Менше відмов на пошті. Потрібні реквізити ФОПа (IBAN і ЄДРПОУ).',
        needs: ['prom_or_rozetka', 'requisites'],
      },
      {
        kind: 'preset',
        key: 'thanks',
        icon: Heart,
        title: 'Дякувати за замовлення',
        desc: 'Через годину після того, як ви прийняли замовлення, покупець отримує подяку від вашого магазину. Prom і так шле своє підтвердження — вмикайте, якщо хочете ще й своє.',
        needs: ['prom_or_rozetka'],
      },
    ],
  },
  {
    group: 'Мені',
    hint: 'Сповіщення вам у Telegram і пушем на телефон — щоб не сидіти весь день у кабінеті.',
    items: [
      {
        kind: 'notify',
        key: 'notify_new_orders',
        icon: ShoppingBag,
        title: 'Про кожне нове замовлення',
        desc: 'Щойно надійшло замовлення — бачите суму, майданчик, покупця й товар.',
      },
      {
        kind: 'notify',
        key: 'notify_new_chat_messages',
        icon: MessagesSquare,
        title: 'Про нове повідомлення від покупця',
        desc: 'Покупець написав у Prom, Розетці, OLX чи Instagram — ви одразу знаєте, не тримаючи чати відкритими.',
      },
      {
        kind: 'preset',
        key: 'refused_alert',
        icon: PackageX,
        title: 'Про відмову від посилки',
        desc: 'Покупець не забрав посилку чи відмовився — вам пуш і Telegram з номером замовлення й сумою, щоб встигли зателефонувати.',
      },
      {
        kind: 'preset',
        key: 'returned_alert',
        icon: Undo2,
        title: 'Про посилку, що повертається',
        desc: 'Посилка їде назад до вас — пуш, щоб не забули прийняти її на склад.',
      },
      {
        kind: 'preset',
        key: 'canceled_alert',
        icon: CircleX,
        title: 'Про скасоване замовлення',
        desc: 'Покупець чи майданчик скасував замовлення — повідомлення в Telegram.',
      },
      {
        kind: 'notify',
        key: 'notify_out_of_stock',
        icon: PackageOpen,
        title: 'Коли товар закінчився',
        desc: 'Залишок товару на складі дійшов до нуля — час дозамовити.',
      },
      {
        kind: 'notify',
        key: 'notify_daily_report',
        icon: ChartColumn,
        title: 'Підсумок дня о 20:00',
        desc: 'Щовечора: скільки замовлень, виручки й прибутку за сьогодні.',
      },
      {
        kind: 'notify',
        key: 'notify_low_stock_digest',
        icon: Sunrise,
        title: 'Що закінчується — щоранку о 9:00',
        desc: 'Список товарів із низьким залишком, щоб встигнути дозамовити.',
      },
      {
        kind: 'notify',
        key: 'notify_sync_errors',
        icon: RefreshCwOff,
        title: 'Помилки синхронізації',
        desc: 'Майданчик не віддав замовлення чи товари — щоб ви знали, що дані могли не оновитись.',
      },
      {
        kind: 'notify',
        key: 'notify_low_balance',
        icon: Wallet,
        title: 'Мало грошей на балансі Розетки',
        desc: 'Баланс для списання комісій закінчується — поповніть, щоб товари не зняли з продажу.',
        needs: ['rozetka'],
      },
    ],
  },
  {
    group: 'Замовлення',
    hint: 'Kordyx сам робить рутину із замовленнями замість вас. Вмикається для кожного ФОПа окремо.',
    items: [
      {
        kind: 'shop',
        key: 'auto_accept',
        icon: CircleCheck,
        title: 'Самі приймати нові замовлення',
        desc: 'Якщо за {хв} ви не прийняли нове замовлення, Kordyx прийме його сам (статус «Прийнято»). Prom і Розетка; Епіцентр — одразу, бо без підтвердження він не віддає дані покупця. Разом із «Самі створювати ТТН» накладна створюється одразу після прийняття. Час — у «Налаштувати».',
        needs: ['accepting'],
      },
      {
        kind: 'preset',
        key: 'auto_ttn',
        icon: Truck,
        title: 'Самі створювати ТТН',
        desc: 'Щойно замовлення стало «Прийнято», Kordyx сам створює накладну — ніби ви натиснули «Створити ТТН». Нова Пошта на всіх майданчиках і Rozetka Delivery. Неоплачену Пром-оплату — лише після оплати. Не вийшло — прийде задача й пуш, створите вручну. У «Налаштувати» — для яких замовлень (рейтинг покупця на Розетці, перевізник), хто платить за доставку (можна «ви — від суми»), вага, місця, оголошена вартість і опис.',
      },
      {
        kind: 'shop',
        key: 'ttn_status',
        icon: ListChecks,
        title: 'Створили ТТН — замовлення саме стає «Прийнято»',
        desc: 'Prom: не треба окремо міняти статус після того, як виписали накладну.',
        needs: ['prom'],
      },
      {
        kind: 'shop',
        key: 'paid_ttn',
        icon: CreditCard,
        title: 'Чек одразу, щойно в оплаченого замовлення зʼявилась ТТН',
        desc: 'Розетка (Google Pay, Apple Pay, картка, «частинами» — коли Розетка показує оплату) і Prom (Пром-оплата чи «частинами», оплачено): щойно у замовлення є накладна, чек сам на вашу касу, не чекаючи, поки покупець забере посилку. Якщо до замовлення на Розетці вже прикріплено чек — другий не видаємо. Замовлення з накладеним платежем не чіпає. Замовлення до увімкнення — теж.',
        needs: ['prom_or_rozetka', 'fiscal'],
      },
      {
        kind: 'shop',
        key: 'delivered_roz',
        icon: Receipt,
        title: 'Видавати чек, коли покупець забрав посилку (Розетка)',
        desc: 'Розетка: після отримання посилки Kordyx сам видає фіскальний чек через вашу касу. Відгук Розетка просить сама.',
        needs: ['rozetka', 'fiscal'],
      },
      {
        kind: 'shop',
        key: 'delivered_other',
        icon: Receipt,
        title: 'Видавати чек, коли покупець отримав замовлення (Епіцентр і Kasta)',
        desc: 'Епіцентр і Kasta: коли замовлення отримане, Kordyx сам видає фіскальний чек через вашу касу. Якщо чеки вже видає каса в кабінеті Епіцентру, не вмикайте: буде другий чек на те саме замовлення.',
        needs: ['epicentr_or_kasta', 'fiscal'],
      },
      {
        kind: 'shop',
        key: 'delivered_manual',
        icon: Receipt,
        title: 'Видавати чек, коли покупець забрав посилку (ручні замовлення з наложкою)',
        desc: 'OLX, Instagram, телефон: замовлення, створене вручну, з накладеним платежем і ТТН. Коли посилку забрали — чек сам на вашу касу. Якщо був «Чек передоплати» — чек на залишок. Вже отримані до увімкнення не чіпаються.',
        needs: ['fiscal'],
      },
      {
        kind: 'shop',
        key: 'defer_return',
        icon: Warehouse,
        title: 'Повернення ставити на склад лише вручну',
        desc: 'Увімкнено — посилка, що повертається, стане на склад лише коли ви натиснете «На склад». Вимкнено — стане сама, щойно {перевізник} покаже «отримано назад».',
      },
    ],
  },
] as const satisfies readonly Group[]

type Shown = (typeof GROUPS)[number]['items'][number]
type WithSwitch = Shown['key'] | Extract<Shown, { sub: unknown }>['sub']['key']
/** Which receipts Prom issues itself is chosen beside its payments. */
type Elsewhere = 'prom_pay_receipt'
/** The compiler names here what has no switch, and what nobody could turn on. */
type Complete<_WithoutSwitch extends never> = readonly Group[]

export const STANDARD_AUTOMATIONS: Complete<Exclude<PresetKey | NotifyKey | RoutineKey, WithSwitch | Elsewhere>> =
  GROUPS
