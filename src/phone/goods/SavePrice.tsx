import type { Write } from '@/core/api/useWrite'
import { notMine } from '@/core/notMine'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassButton } from '../controls'

interface Props {
  writing: Write
  onSave: () => Promise<void>
}

/** The foot of each price's card. */
export function SavePrice({ writing: { write, isBusy, error }, onSave }: Props) {
  const refusal = notMine('prices', 'змінити ціну')
  if (refusal) return <p className="ph-hint">{refusal}</p>
  return (
    <>
      <ErrorNote error={error} />
      <GlassButton isAccent isBusy={isBusy} busyLabel="Зберігаю…" onClick={() => write(onSave)}>
        Зберегти
      </GlassButton>
    </>
  )
}
