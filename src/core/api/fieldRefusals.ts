import { byStatus, type Otherwise } from './failures'

const CHECK_FIELDS = 'Перевірте поля'
export const fieldsOrStatus: Otherwise = { ofFields: () => CHECK_FIELDS, otherwise: byStatus }
export const namedFields: Otherwise = {
  ofFields: (names) => (names ? `${CHECK_FIELDS}: ${names}` : CHECK_FIELDS),
  otherwise: 'Помилка',
}
