import { isUnreturned } from '../conversations/callFacts'
import { DEMO_ACCOUNTS } from '../core/accounts'
import { addDays, kyivDay, kyivHour } from '../core/days'
import type { Store } from '../core/facts'
import type { Seed } from '../core/seed'
import { buyerFigures, orderIndex, ordersOfBuyer } from '../orders/orderIndex'
import type { CustomerFacts } from './customerFacts'
import { type DealFacts, makeDeal, makePipeline } from './pipelineFacts'
import { askToCallBack, makeTask, type NewTask } from './taskFacts'

const ACCOUNTS = ['owner', 'demo'] as const

/** Buyers with their figures, those who have spent most first. */
const bestBuyers = (store: Store) =>
  [...new Set(orderIndex(store).newestFirst.map(({ customer_id }) => customer_id))]
    .flatMap((id) => {
      const customer = id && store.customer.get(id)
      return customer ? { customer, ...buyerFigures(ordersOfBuyer(store, id)) } : []
    })
    .sort((one, other) => other.spent - one.spent)

const NOTES = [
  'Замовляє на подарунки: класти листівку й не вкладати чек у коробку.',
  'Не телефонувати після 19:00, краще писати у Viber.',
  'Бере для своєї кавʼярні. Від 5 000 грн даємо знижку 5%.',
]

export const buyerTagSeed: Seed = {
  name: 'buyerTags',
  version: 1,
  accounts: ACCOUNTS,
  run: ({ store }) => {
    for (const [rank, { customer, orders, refused, taken }] of bestBuyers(store).entries()) {
      const tags = [
        rank < 8 && refused === 0 && 'VIP',
        orders >= 4 && refused === 0 && 'Постійний',
        customer.blackbox?.hit ? 'Чорний' : refused > taken && rank % 3 === 0 && 'Проблемний',
        rank < 30 && rank % 5 === 2 && 'опт',
        rank < 60 && rank % 11 === 0 && 'подарунки',
      ].filter((tag) => typeof tag === 'string')
      const notes = NOTES[rank] ?? ''
      if (tags.length > 0 || notes) store.customer.put({ ...customer, tags, notes })
    }
  },
}

const about = (buyer: CustomerFacts | undefined): Partial<NewTask> =>
  buyer ? { linked_type: 'customer', linked_id: buyer.id, linked_label: `${buyer.first_name} ${buyer.last_name}` } : {}

export const taskSeed: Seed = {
  name: 'tasks',
  version: 4,
  accounts: ACCOUNTS,
  run: ({ store, name, now, ago }) => {
    const on = (days: number, hour: number) => kyivHour(addDays(kyivDay(now), days), hour)
    const [manager, packer] = name === 'owner' ? [DEMO_ACCOUNTS.manager, DEMO_ACCOUNTS.packer] : [null, null]
    const [first, second, third] = bestBuyers(store)
      .filter(({ orders }) => orders > 2)
      .map(({ customer }) => about(customer))
    const checklist = (ticked: number, ...texts: string[]) =>
      texts.map((text, index) => ({ id: store.checklistItem.nextId(), text, done: index < ticked }))

    const stocktaking = makeTask(
      store,
      {
        title: 'Провести інвентаризацію складу',
        description: 'Рахуємо після відправок. Розбіжності записати окремо по кожному стелажу.',
        due_at: on(2, 17),
        assignee_id: packer,
        checklist: checklist(1, 'Роздрукувати залишки', 'Перерахувати стелажі А і Б', 'Внести розбіжності'),
      },
      ago(4),
    )
    const parent_task_id = stocktaking.id
    const tasks: NewTask[] = [
      { title: 'Підписати коробки з поверненнями', parent_task_id, completed_at: ago(1) },
      { title: 'Списати пошкоджені товари', parent_task_id },
      { title: 'Забрати повернення з Нової пошти', due_at: on(-3, 15), priority: 'high', assignee_id: packer },
      { title: 'Уточнити доставку', due_at: on(-1, 12), ...second },
      { title: 'Надіслати оптовий прайс', due_at: on(0, 14), assignee_id: manager, ...third },
      {
        title: 'Замовити коробки й пакувальну плівку',
        due_at: on(0, 16),
        priority: 'high',
        checklist: checklist(2, 'Коробки 30×20×10, 200 шт.', 'Плівка, 4 рулони'),
      },
      { title: 'Відповісти на відгуки на Rozetka', due_at: on(0, 17), assignee_id: manager },
      { title: 'Оновити фото новинок', due_at: on(0, 18), priority: 'low' },
      { title: 'Запросити відгук', due_at: on(1, 11), ...first },
      { title: 'Звірити акт із постачальником', due_at: on(4, 10) },
      { title: 'Сплатити єдиний податок і ЄСВ', due_at: on(12, 10), priority: 'high' },
      { title: 'Придумати набори до свят', description: 'Три цінові рівні: до 500, до 1 000 і до 2 000 грн.' },
      { title: 'Продовжити рекламу на Prom', due_at: on(-2, 10), completed_at: on(-2, 9) },
      { title: 'Перевірити наявність товару', due_at: on(-6, 13), completed_at: on(-6, 12), ...first },
      { title: 'Передати звіт бухгалтерці', due_at: on(-11, 16), completed_at: on(-11, 15) },
    ]
    for (const task of tasks) makeTask(store, task, task.completed_at ? ago(14) : ago(4))
    for (const call of store.call.all().filter(isUnreturned))
      if (call.started_at > ago(2)) askToCallBack(store, call.phone, call.started_at)
  },
}

type DealPlan = readonly [stage: number, title: string, value: number | null, more?: Partial<DealFacts>]

export const pipelineSeed: Seed = {
  name: 'pipelines',
  version: 1,
  accounts: ACCOUNTS,
  run: ({ store, name, ago }) => {
    const assignee_id = name === 'owner' ? DEMO_ACCOUNTS.manager : null
    const fill = (stages: ReturnType<typeof makePipeline>, deals: readonly DealPlan[]) => {
      for (const [index, title, value_uah, more] of deals) {
        const stage = stages[index]
        if (stage) makeDeal(store, stage, { title, value_uah, ...more }, ago(3))
      }
    }
    const wholesale = makePipeline(store, 'Опт', [
      ['Нові запити', '#94a3b8'],
      ['Перемовини', '#f59e0b'],
      ['Рахунок виставлено', '#6366f1'],
      ['Комплектуємо', '#06b6d4'],
      ['Успішно', '#16a34a', 'won'],
      ['Відмова', '#ef4444', 'lost'],
    ])
    fill(wholesale, [
      [0, 'Кавʼярня «Зерно» · пробна партія', 8_400, { due_at: ago(-3) }],
      [0, 'Магазин «Затишок», Луцьк · просять прайс', null],
      [0, 'Коворкінг «Простір» · 25 позицій', 14_750, { assignee_id }],
      [
        1,
        'Готель «Панорама» · 40 номерів',
        62_000,
        { description: 'Хочуть знижку 12%, ми даємо 8%.\nЗразки вже отримали.', due_at: ago(2), assignee_id },
      ],
      [1, 'Мережа «Дім і сад» · три точки', 48_500, { due_at: ago(-9) }],
      [2, 'ТОВ «Світанок» · друга партія', 27_900, { due_at: ago(-1), assignee_id }],
      [4, 'Салон «Лаванда» · 30 шт.', 18_600, { due_at: ago(5) }],
      [4, 'ФОП Гринюк · щомісячна закупівля', 22_300],
      [5, 'Хостел «Маршрут» · обрали дешевше', 11_200],
    ])
    const gifts = makePipeline(store, 'Корпоративні подарунки', [
      ['Запит', '#a855f7'],
      ['Погоджуємо склад', '#ec4899'],
      ['Оплачено', '#16a34a', 'won'],
    ])
    fill(gifts, [
      [0, 'Стоматологія «Усмішка» · 18 наборів', 16_200],
      [1, 'Студія «Піксель» · 60 наборів із логотипом', 54_000, { due_at: ago(-6), assignee_id }],
    ])
  },
}
