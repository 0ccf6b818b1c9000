import { errorText, isOffline } from '@/core/api/failures'

/** The server's own reason, else `otherwise`. */
export const failureText = (problem: unknown, otherwise: string) =>
  isOffline(problem) ? 'Немає звʼязку — спробуйте ще раз' : errorText(problem, otherwise)
