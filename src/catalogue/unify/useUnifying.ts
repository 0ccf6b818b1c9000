import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { chosenPairCount, pairKey, type SkuUnifyList, type SkuUnifyPair } from '../skuUnify'
import { confirmPairs, downloadPromFile, recomputePairs, takePromIds } from './unifyData'
import { confirmedText, fileText, NUMBERS_QUESTION, numberedText } from './unifyTexts'

/** The pairs that are chosen, and everything that the dialog's buttons do. */
export function useUnifying(source: string, list: SkuUnifyList | undefined, onDone: () => void) {
  const [byHand, setByHand] = useState<readonly SkuUnifyPair[]>([])
  const [isAllSure, setAllSure] = useState(false)
  const [report, setReport] = useState<string | null>(null)
  const { write, isBusy, isRunning, error } = useWrite({ otherwise: byStatus })

  function act(key: string, action: () => Promise<unknown>) {
    setReport(null)
    return write(action, { key })
  }
  function clearChoice() {
    setByHand([])
    setAllSure(false)
  }
  const isByHand = (pair: SkuUnifyPair) => byHand.some((one) => pairKey(one) === pairKey(pair))

  /** To what its box says now: one that is ticked with all the sure ones must not be chosen by a try to untick it. */
  function choose(pair: SkuUnifyPair, isOn: boolean) {
    const others = byHand.filter((one) => pairKey(one) !== pairKey(pair))
    setByHand(isOn ? [...others, pair] : others)
  }
  const confirmChosen = () =>
    act('confirm', async () => {
      setReport(confirmedText(await confirmPairs(source, byHand, isAllSure && list ? list.sure_threshold : null)))
      // It takes seconds: what was chosen meanwhile waits for the next time.
      setByHand((now) => now.filter((pair) => !byHand.includes(pair)))
      setAllSure(false)
      onDone()
    })
  const numberCards = () =>
    confirm(NUMBERS_QUESTION) &&
    act('numbers', async () => {
      setReport(numberedText(await takePromIds(source)))
      onDone()
    })

  return {
    isBusy,
    isRunning,
    error,
    report,
    isAllSure,
    /** Chosen by hand, and not on its way. */
    hasOwnChoice: byHand.length > 0 && !isRunning('confirm'),
    chosenCount: chosenPairCount(byHand, isAllSure && list ? list.stats.sure : 0),
    isChosen: (pair: SkuUnifyPair) => (isAllSure && pair.tier === 'sure') || isByHand(pair),
    choose,
    toggleAllSure: () => setAllSure(!isAllSure),
    clearChoice,
    confirmChosen,
    numberCards,
    recompute: () => act('recompute', () => recomputePairs(source)),
    saveFile: ({ shop_id, name }: SkuUnifyList['prom_shops'][number]) =>
      act(`file:${shop_id}`, async () => setReport(fileText(name, await downloadPromFile(shop_id)))),
  }
}
export type Unifying = ReturnType<typeof useUnifying>
