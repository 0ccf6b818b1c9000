import { at } from '@/core/api/contract'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import type { MemberPermissions } from '@/core/session'
import type { TeamMemberRecord } from '../records'
import '../settingsContract'

const TEAM = '/api/team'

export const useTeam = () => useRead(TEAM)

export async function addMember(member: Omit<TeamMemberRecord, 'id'> & { password: string }) {
  await sendJson('POST', TEAM, member)
  await refreshKeys(TEAM)
}
export const readMember = async (id: number) => (await readOnce(TEAM)).items.find((member) => member.id === id)
/** An empty password leaves the old one. */
export async function saveMember(id: number, permissions: MemberPermissions, password: string) {
  await sendJson('PATCH', at('/api/team/:id', { id }), { permissions, password: password || undefined })
  await refreshKeys(TEAM)
}
export const deleteMember = (id: number) =>
  sendJson('DELETE', at('/api/team/:id', { id })).finally(() => refreshKeys(TEAM))
