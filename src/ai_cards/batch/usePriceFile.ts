/*
 * Keeps a price file, its choices and the server's preview in step. Typing only stores a value,
 * while choosing stores it and asks for a new preview.
 */
import { useRef, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import type { PriceFilePreview } from '../priceBatch'
import { type PriceChoices, previewPriceFile } from './priceFileData'

/** A price file, the choices made for it, and the preview of the latest of them. */
export function usePriceFile() {
  const [file, setFile] = useState<File | null>(null)
  const [choices, setChoices] = useState<PriceChoices>({ markup: '30', roundMode: '9', usesRrp: true, mapping: null })
  const [preview, setPreview] = useState<PriceFilePreview | null>(null)
  const [isReading, setReading] = useState(false)
  const [error, setError] = useState('')
  const lastAsked = useRef(0)

  const type = (change: Partial<PriceChoices>) => setChoices((known) => ({ ...known, ...change }))

  async function choose(change: Partial<PriceChoices>, read = file) {
    if (!read) return
    // Numbers the request, so that a late answer is recognised: if request 1 returns after request
    // 2 was sent, 1 differs from 2 and it is dropped.
    const asked = ++lastAsked.current
    type(change)
    setReading(true)
    setError('')
    const answer = await previewPriceFile(read, { ...choices, ...change }).catch((problem) =>
      errorText(problem, byStatus),
    )
    if (asked !== lastAsked.current) return
    setReading(false)
    if (typeof answer === 'string') return setError(answer)
    setPreview(answer)
    // The columns the server found become the choice, and later requests send them back.
    type({ mapping: answer.mapping })
  }

  function open(next: File) {
    setFile(next)
    setPreview(null)
    // The new file is passed along because this render's file is still the old one.
    void choose({ mapping: null }, next)
  }

  return { file, choices, preview, isReading, error, open, type, choose }
}
