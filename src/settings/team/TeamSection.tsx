/*
 * Shows the administrators as cards, with a form for a new one above them. The list comes from
 * `useTeam` and the shops from `useShops`, and both go down to the form and the cards. A single
 * `openKey` decides which card is being edited, so opening another one closes the first.
 */
import { useEffect, useState } from 'react'
import { dropKept } from '@/core/kept'
import { useShops } from '@/core/shop'
import { useKeptNames } from '@/core/useKept'
import { Loaded } from '@/ui_kit/Loaded'
import { useOpenRow } from '../useOpenRow'
import { MemberCard } from './MemberCard'
import { NewMemberForm } from './NewMemberForm'
import { memberKey, useTeam } from './teamData'

export default function TeamSection() {
  const team = useTeam()
  const { shops = [] } = useShops()
  const [isAdding, setAdding] = useState(false)
  const { openKey, open, close } = useOpenRow<number>()
  const members = team.data?.items
  const begun = useKeptNames(memberKey(''))
  // While the list has not loaded, `members` is undefined and the loop runs over nothing;
  // otherwise each reload would drop rights still being edited. With members 3 and 4 and begun
  // names '3' and '7', only '7' is dropped. Ids are compared as strings because the names are
  // parts of keys.
  useEffect(() => {
    // Rights that were begun for somebody whom a colleague has deleted have no form left, yet every reload would ask.
    for (const name of members ? begun : [])
      if (members?.every(({ id }) => String(id) !== name)) dropKept(memberKey(name))
  }, [members, begun])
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
