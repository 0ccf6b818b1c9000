import { errorText, type Otherwise } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { useMarketWords } from '@/core/marketWords'
import { canDo } from '@/core/rights'
import { useStockMode } from '@/core/stockMode'
import { useFileChooser } from '@/ui_kit/FileButton'
import type { StockListResponse } from '../stock'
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

async function uploadCostsFile(file: File): Promise<string> {
  const { updated, not_found, skipped } = await sendCostsFile(file)
  return [
    `Собівартість: оновлено ${updated}`,
    not_found ? `, артикулів не знайдено: ${not_found}` : '',
    skipped ? `, пропущено рядків без ціни: ${skipped}` : '',
  ].join('')
}

/** What the screen does to the whole stock without a dialog. */
export function useStockTools(list: StockListResponse | undefined, tell: (outcome: Outcome) => void) {
  const { write, isRunning } = useWrite()
  const mayEdit = canDo('stock_edit')
  const markets = useMarketWords()
  const { isGiven } = useStockMode()
  // With marketplaces: who has none has nobody to share with.
  const isShared = list?.stock_sync_enabled !== false && !isGiven
  const run = (key: string, work: () => Promise<string>, otherwise?: Otherwise) => {
    const told = () =>
      work().then(
        (msg) => tell({ ok: true, msg }),
        (problem) => tell({ ok: false, msg: errorText(problem, otherwise) }),
      )
    return write(told, { key })
  }
  const costsChooser = useFileChooser({
    accept: '.xlsx,.csv,.xls,text/csv',
    onFile: (file) => run('costs', () => uploadCostsFile(file)),
  })
  const pullIntoStock = () => confirm(PULL_QUESTION) && run('pull', pull, 'помилка')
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
