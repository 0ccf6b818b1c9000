/*
 * While drafts are being published with an import id, asks the server about those imports on start
 * and every ten seconds, announces published goods and refreshes the lists. Polling ends when the
 * refreshed drafts name no running import.
 */
import { useEffect } from 'react'
import { readPromImport, refreshPublished } from '../draftsData'
import { countedGoods, type ListingDraftRecord } from '../listingDraft'

const POLL_MS = 10_000

/** Follows the imports that Prom is working on. */
export function usePromImports(drafts: ListingDraftRecord[], onNotice: (text: string) => void) {
  const running = drafts.flatMap(({ status, prom_import_id }) => (status === 'publishing' && prom_import_id) || [])
  // A joined string stays equal for the same ids, so a new drafts array alone does not restart the
  // timer.
  const imports = [...new Set(running)].join('\n')
  useEffect(() => {
    if (!imports) return
    let isStopped = false
    async function pass() {
      for (const id of imports.split('\n')) {
        const answer = await readPromImport(id)
        if (isStopped) return
        if (!answer?.done) continue
        if (answer.status === 'published') onNotice(`Prom: опубліковано ${countedGoods(answer.items?.length ?? 0)}`)
        void refreshPublished()
      }
    }
    void pass()
    const timer = setInterval(pass, POLL_MS)
    return () => {
      isStopped = true
      clearInterval(timer)
    }
  }, [imports, onNotice])
}
