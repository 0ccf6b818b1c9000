import { useState } from 'react'
import { useShops } from '@/core/shop'
import { Loaded } from '@/ui_kit/Loaded'
import { useOpenRow } from '../useOpenRow'
import { MemberCard } from './MemberCard'
import { NewMemberForm } from './NewMemberForm'
import { useTeam } from './teamData'

export default function TeamSection() {
  const team = useTeam()
  const { shops = [] } = useShops()
  const [isAdding, setAdding] = useState(false)
  const { openKey, open, close } = useOpenRow<number>()
  return (
    <div className="settings-stack">
      <p className="settings-quiet">
        Додай адміністраторів (логін + пароль) з обмеженим доступом. Вибери готову роль або «Свою», потім за потреби
        поправ розділи, що людина може робити, і які фінансові цифри їй НЕ показувати — приховане не з'являється
        взагалі, не блюриться.
      </p>
      <NewMemberForm shops={shops} isOpen={isAdding} onToggle={setAdding} />
      <Loaded read={team} isEmpty={({ items }) => items.length === 0} empty={!isAdding && 'Адміністраторів ще немає'}>
        {({ items }) =>
          items.map((member) => (
            <MemberCard
              key={member.id}
              member={member}
              shops={shops}
              isEdited={openKey === member.id}
              onEdit={() => open(member.id)}
              onClose={() => close(member.id)}
            />
          ))
        }
      </Loaded>
    </div>
  )
}
