import type { Write } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassButton } from '../controls'
import { currentPermissions } from '../permissions'

interface Props {
  writing: Write
  onSave: () => Promise<void>
}

/** The foot of each price's card. */
export function SavePrice({ writing: { write, isBusy, error }, onSave }: Props) {
  return (
    <>
      <ErrorNote error={error} />
      <GlassButton
        isAccent
        isBusy={isBusy}
        busyLabel="Зберігаю…"
        disabled={!currentPermissions.act('prices')}
        onClick={() => write(onSave)}
      >
        Зберегти
      </GlassButton>
    </>
  )
}
