import { CheckLine } from '@/ui_kit/CheckLine'
import { Note } from '@/ui_kit/Note'
import type { Announced } from './announced'

export const AnnouncedNote = ({ announced: { goods, choose } }: { announced: Announced }) =>
  goods.length > 0 && (
    <Note tone="warning" isNews>
      {goods.map(({ sku, name, awaited, isMeant }) => (
        <CheckLine key={sku} checked={isMeant} onChange={(next) => choose(sku, next)}>
          <b>{name}</b>: ще {awaited} шт рахується в дорозі. Це вони: прибрати з дороги
        </CheckLine>
      ))}
    </Note>
  )
