import useSWR, { type SWRConfiguration } from 'swr'
import type { Addressed, AnswerTo } from './contract'
import type { ApiError } from './failures'
import { apiFetcher } from './reads'

/** What the cache holds of an address that somebody else reads and polls. */
export const useKnown = <A extends Addressed<'GET'>>(address: A) =>
  useSWR<AnswerTo<'GET', A>, ApiError>(address, apiFetcher<AnswerTo<'GET', A>>, ONLY_WHEN_REFRESHED).data
const ONLY_WHEN_REFRESHED: SWRConfiguration = {
  revalidateOnMount: false,
  revalidateOnFocus: false,
  revalidateOnReconnect: false,
}
