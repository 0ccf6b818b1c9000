import { CheckLine } from '@/ui_kit/CheckLine'
import { Note } from '@/ui_kit/Note'
import type { Announced } from './announced'

export const AnnouncedNote = ({ announced: { goods, choose } }: { announced: Announced }) =>
  goods.length > 0 && (
    <Note tone="warning" isNews>
      {goods.map(({ id, name, awaited, terms, isMeant }) => (
        <CheckLine key={id} checked={isMeant} onChange={(next) => choose(id, next)}>
          <b>{name}</b>: ще {awaited} шт рахується в дорозі{terms && ` (${terms})`}. Це вони: прибрати з дороги
        </CheckLine>
      ))}
    </Note>
  )
