import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useKept } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { BlockForm } from './BlockForm'
import { importText } from './importText'
import { importYmlFeed } from './settingsData'

export function ImportBlock() {
  const [address, setAddress, dropAddress] = useKept('site-import', '')
  const [report, setReport] = useState<string | null>(null)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'Помилка' })

  function handleSubmit() {
    setReport(null)
    if (!address.trim()) return setError('Встав лінк фіду')
    return write(async () => {
      setReport(importText(await importYmlFeed(address.trim())))
      dropAddress(address)
    })
  }

  return (
    <BlockForm
      title="Імпорт товарів з сайту (YML-фід)"
      hint="Лінк на YML/XML-фід (Horoshop, OpenCart, Tilda, WooCommerce…). Товари зайдуть у каталог, оновлення — повторним імпортом."
      error={error}
      success={report}
      onSubmit={handleSubmit}
    >
      <div className="sfs-row">
        <input
          className="kx-input"
          type="url"
          aria-label="Лінк фіду"
          placeholder="https://myshop.example/feed.xml"
          value={address}
          onChange={({ target }) => setAddress(target.value)}
        />
        <Button type="submit" isBusy={isBusy} busyLabel="Імпорт…">
          Імпортувати
        </Button>
      </div>
    </BlockForm>
  )
}
