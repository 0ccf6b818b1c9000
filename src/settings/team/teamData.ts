import { at } from '@/core/api/contract'
import { thenRefreshed } from '@/core/api/freshReads'
import { useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { MemberPermissions } from '@/core/session'
import { keep, onlyHere } from '@/core/unsaved'
import type { TeamMemberRecord } from '../records'
import '../settingsContract'

const TEAM = '/api/team'

export const useTeam = () => useRead(TEAM)

/** Where what is typed over a member waits; it may be a new password. */
export const memberKey = (id: number | string) => onlyHere(`member:${id}`)

const changeTeam = (write: Promise<unknown>) => thenRefreshed(write, TEAM)

export const addMember = (member: Omit<TeamMemberRecord, 'id'> & { password: string }) =>
  changeTeam(sendJson('POST', TEAM, member))
export const readMember = async (id: number) => (await readOnce(TEAM)).items.find((member) => member.id === id)
/** An empty password leaves the old one. */
export const saveMember = (id: number, permissions: MemberPermissions, password: string) =>
  changeTeam(sendJson('PATCH', at('/api/team/:id', { id }), { permissions, password: password || undefined }))
export const deleteMember = (id: number) =>
  changeTeam(sendJson('DELETE', at('/api/team/:id', { id })).then(() => keep(memberKey(id), undefined)))
