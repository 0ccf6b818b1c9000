import { ApiError, isOffline } from '@/core/api/failures'

/** How the cards of sites, messengers and lines call a request that reached nobody. */
export function asNoConnection(problem: unknown): never {
  throw isOffline(problem) ? new ApiError(0, 'Немає звʼязку з сервером — спробуйте ще раз') : problem
}
