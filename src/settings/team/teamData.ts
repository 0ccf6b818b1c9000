/*
 * Reads and writes the team through one address, and gives the editor its form and the key under
 * which typed changes wait. Adding and deleting go through `changeTeam`, which ties the write to a
 * refresh of the list. `memberForm` and `memberIn` turn a stored member into the same form shape,
 * so the two can be compared field by field.
 */
import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import { recordIn } from '@/core/api/sharedRecord'
import { dropKept } from '@/core/kept'
import type { MemberPermissions } from '@/core/session'
import { formKey } from '@/ui_kit/useRecordForm'
import type { TeamMemberRecord } from '../records'
import '../settingsContract'
import { permissionsToForm } from './memberRights'

const TEAM = '/api/team'

export const useTeam = () => useRead(TEAM)
export const rereadTeam = () => rereadKeys(TEAM)

/** What the editor has of a member. */
export const memberForm = ({ permissions }: Pick<TeamMemberRecord, 'permissions'>) => ({
  ...permissionsToForm(permissions),
  password: '',
})
export const memberIn = (id: number) =>
  recordIn(
    TEAM,
    id,
    ({ items }) => items,
    (member) => memberForm(member),
  )
/** Where what is typed over a member waits. */
export const memberKey = (id: number | string) => formKey({ key: `${TEAM}#${id}` }, true)

const changeTeam = (write: Promise<unknown>) => thenRefreshed(write, TEAM)

export const addMember = (member: Omit<TeamMemberRecord, 'id'> & { password: string }) =>
  changeTeam(sendJson('POST', TEAM, member))
/** An empty password leaves the old one. */
export const saveMember = (id: number, permissions: MemberPermissions, password: string) =>
  sendJson('PATCH', at('/api/team/:id', { id }), { permissions, password: password || undefined })
/**
 * The typed changes are dropped only once the server has deleted the member; if the request fails,
 * `then` is skipped and they stay.
 */
export const deleteMember = (id: number) =>
  changeTeam(sendJson('DELETE', at('/api/team/:id', { id })).then(() => dropKept(memberKey(id))))
