import { errorText } from '@/core/api/failures'
import { useWrite, type WriteCall } from '@/core/api/useWrite'
import type { Question } from '@/core/askFirst'
import { pluralForm } from '@/core/format'
import { useMarketWords } from '@/core/marketWords'
import { canDo } from '@/core/rights'
import { useStockMode } from '@/core/stockMode'
import { useSyncState } from '@/core/sync'
import { useFileChooser } from '@/ui_kit/FileButton'
import type { StockCounts, StockListResponse } from '../stock'
import { pullCardsIntoStock, sendCostsFile } from '../stockData'
import type { Outcome } from '../stockList'

const PULL_QUESTION =
  'Підтягнути ВСІ товари в склад?\n\nДля кожного артикулу візьмемо максимальний залишок по всіх ФОПах і збережемо як Master Stock. Безпечно — нічого не перезапише, тільки додає нові позиції.'
const syncQuestion = (markets: string) =>
  `Створити рядки складу для товарів маркетплейсів, яких ще немає на складі?\n\nТовари з кількістю на ${markets} підтягнуться з цією кількістю, «в наявності» без кількості — не чіпаємо. Наявні рядки складу не змінюються.`

async function pull(): Promise<string> {
  const { created, skipped_existing, unknown_qty } = await pullCardsIntoStock()
  const made = `Створено ${created} позицій складу (пропущено ${skipped_existing} існуючих)`
  if (!unknown_qty) return made
  return `${made}. ${unknown_qty} товарів на маркетплейсі «в наявності» без кількості — їх склад не веде, поки не вкажете кількість`
}

async function uploadCostsFile(file: File, isLoading: boolean): Promise<string> {
  const { updated, not_found, skipped } = await sendCostsFile(file)
  return [
    `Собівартість: оновлено ${updated}`,
    not_found ? `, артикулів не знайдено: ${not_found}` : '',
    not_found && isLoading ? ' (товари ще завантажуються: згодом надішліть файл ще раз)' : '',
    skipped ? `, пропущено рядків без ціни: ${skipped}` : '',
  ].join('')
}

/** The server replaces each cost that the file names, and keeps none. Who may not see costs isn't told how many there are. */
function costsQuestion(file: File, { all = 0, no_cost_any }: StockCounts = {}): Question | null {
  const known = no_cost_any === undefined ? undefined : all - no_cost_any
  if (known === 0) return null
  const count = known && `Вона вже вказана в ${known} ${pluralForm(known, 'товарі', 'товарах', 'товарах')}. `
  return {
    title: `Замінити собівартість за файлом «${file.name}»?`,
    text: `${count ?? ''}Товари з файлу отримають нову, разом зі своїми партіями. Щоб мати до чого повернутися, спершу збережіть «Експорт складу (CSV)».`,
    verb: 'Замінити',
  }
}

/** What the screen does to the whole stock without a dialog. */
export function useStockTools(list: StockListResponse | undefined, tell: (outcome: Outcome) => void) {
  const { write, isRunning } = useWrite()
  const mayEdit = canDo('stock_edit')
  const markets = useMarketWords()
  const { isGiven } = useStockMode()
  const isLoading = useSyncState()?.running?.some(({ entity }) => entity.includes('products')) ?? false
  // With marketplaces: who has none has nobody to share with.
  const isShared = list?.stock_sync_enabled !== false && !isGiven
  const run = (key: string, work: () => Promise<string>, call: Pick<WriteCall, 'otherwise' | 'asks'> = {}) => {
    const told = () =>
      work().then(
        (msg) => tell({ ok: true, msg }),
        (problem) => tell({ ok: false, msg: errorText(problem, call.otherwise) }),
      )
    return write(told, { key, asks: call.asks })
  }
  const costsChooser = useFileChooser({
    accept: '.xlsx,.csv,.xls,text/csv',
    onFile: (file) => run('costs', () => uploadCostsFile(file, isLoading), { asks: costsQuestion(file, list?.counts) }),
  })
  const pullIntoStock = () => confirm(PULL_QUESTION) && run('pull', pull, { otherwise: 'помилка' })
  return {
    isEmpty: list !== undefined && !list.counts.all,
    mayEdit,
    isShared,
    mayPull: mayEdit && isShared,
    isPulling: isRunning('pull'),
    isUploading: isRunning('costs'),
    costsChooser,
    pullIntoStock,
    syncStockFromProducts: () =>
      (!list?.counts.all || confirm(syncQuestion(markets('Prom/Розетці')))) && pullIntoStock(),
  }
}
export type StockTools = ReturnType<typeof useStockTools>
