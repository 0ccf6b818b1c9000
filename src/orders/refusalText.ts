import { byStatus, errorText } from '@/core/api'

/** What the server said, or at least its status. */
export const refusalText = (problem: unknown): string => errorText(problem, byStatus)
