/*
 * Builds a document's edition line, with the template mark inside the bold while no operator is
 * named.
 */
import { IS_OPERATOR_NAMED } from '@/core/ownPages'

export const TEMPLATE_MARK = ' · Шаблон: реквізити оператора ще не заповнено'

export const editionLine = (date: string) => `**Редакція від ${date}${IS_OPERATOR_NAMED ? '' : TEMPLATE_MARK}**`
