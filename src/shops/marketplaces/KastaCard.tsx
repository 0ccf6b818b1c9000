import { Download } from 'lucide-react'
import { useState } from 'react'
import { shownAddress } from '@/core/outside'
import { CHANNELS } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { useCardWrite } from '../cardWrite'
import { useEditor } from '../editor/context'
import { KeyCard, KeyField } from '../editor/OwnCard'
import { importKastaProducts } from '../shopsData'

export function KastaCard() {
  const { shop } = useEditor()
  const hasToken = Boolean(shop?.has_kasta)
  return (
    <KeyCard
      cardKey="kasta"
      brand="kasta"
      title="Kasta"
      subtitle="HUB API токен — замовлення + статуси + ТТН"
      isStored={hasToken}
      storedText="API токен збережено"
      unlinkTitle={hasToken && 'Kasta'}
    >
      <KeyField
        field="kasta_api_token"
        label="API токен"
        placeholder={hasToken ? 'вставити новий токен' : 'токен з кабінету Kasta → Settings → API'}
      />
      <p className="shop-hint">
        Кабінет Kasta ({shownAddress(CHANNELS.kasta.cabinet)}) → Settings → General → API. Синхронізуються клієнтські
        замовлення, статуси, виписка ТТН. Продаж на Kasta списує спільний склад.
      </p>
      {shop && hasToken && (
        <>
          <KastaImportButton shopId={shop.id} />
          <p className="shop-hint">Товари Kasta (фото, ціни, залишки) також оновлюються автоматично кожні 6 год.</p>
        </>
      )}
    </KeyCard>
  )
}

function KastaImportButton({ shopId }: { shopId: number }) {
  const write = useCardWrite()
  const [isStarted, setStarted] = useState(false)
  const label = isStarted ? 'Запущено ✓ (оновиться за хвилину)' : 'Імпортувати товари з Kasta'
  return (
    <>
      <Button
        className="shop-soft"
        disabled={write.running !== null}
        onClick={async () => {
          setStarted(false)
          setStarted(await write.run('import', () => importKastaProducts(shopId)))
        }}
      >
        <Download size={14} strokeWidth={2} />
        {write.running ? 'Імпортую…' : label}
      </Button>
      <ErrorNote error={write.error} />
    </>
  )
}
