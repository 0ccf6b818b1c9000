import { shownSum } from '../core/money'
import { outsideForm } from '../core/outside'
import { refuse } from '../core/refusal'
import { askForConsent, READING_FORM, readAsAssistant } from './assistantFacts'

export const assistantForms = [
  outsideForm({
    key: 'assistant-asks',
    title: 'ШІ-асистент просить доступ',
    button: 'Попросити доступ',
    fields: { name: { label: 'Асистент', initial: 'Claude' } },
    act: ({ common, values, now }) => ({
      goTo: `/connect-ai?req=${askForConsent(common, values.name.slice(0, 60), now)}`,
    }),
  }),
  outsideForm({
    key: READING_FORM,
    title: 'ШІ-асистент читає дані',
    button: 'Прочитати',
    fields: {
      connection: {
        label: 'Підключення',
        options: (store) =>
          store.mcpConnection
            .all()
            .map(({ id, label }) => ({ value: id, label }))
            .reverse(),
      },
    },
    act: ({ store, values, now }) => {
      const connection = store.mcpConnection.get(Number(values.connection)) ?? refuse(401, 'Асистент не має доступу')
      const { week, sold_out } = readAsAssistant(store, connection, now)
      const sales = week.map(({ shop, orders, revenue }) => `${shop}: замовлень ${orders}, ${shownSum(revenue)}`)
      return ['За тиждень', ...sales, `Закінчилося товарів: ${sold_out.length}`].join('\n')
    },
  }),
]
