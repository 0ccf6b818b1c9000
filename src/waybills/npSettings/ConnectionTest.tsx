import { Check, LoaderCircle } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { Button } from '@/ui_kit/Button'
import { testConnection } from './senderData'
import type { SenderPartProps } from './steps'

export function ConnectionTest({ shopId }: Pick<SenderPartProps, 'shopId'>) {
  const [isTesting, setTesting] = useState(false)
  const [result, setResult] = useState<{ ok: boolean; text: string } | null>(null)
  async function handleTest() {
    if (isTesting) return
    setTesting(true)
    setResult(null)
    try {
      const { senders_count } = await testConnection(shopId)
      setResult({ ok: true, text: `Знайдено відправників: ${senders_count}` })
    } catch (problem) {
      setResult({ ok: false, text: errorText(problem, 'помилка') })
    } finally {
      setTesting(false)
    }
  }
  return (
    <>
      <Button disabled={isTesting} onClick={handleTest}>
        {isTesting && <LoaderCircle size={14} className="nps-turning" aria-hidden="true" />}
        {isTesting ? 'Перевіряю…' : 'Перевірити підключення'}
      </Button>
      {result && (
        <span className="nps-result" data-ok={result.ok || undefined} role="status">
          {result.ok && <Check size={14} aria-hidden="true" />}
          {result.text}
        </span>
      )}
    </>
  )
}
