import { isRefusal } from './failures'

/** For records that a colleague may have deleted since they were listed: nothing, in place of a refusal. */
export async function ifThere<T>(read: Promise<T>): Promise<T[]> {
  try {
    return [await read]
  } catch (problem) {
    if (isRefusal(problem) && problem.status === 404) return []
    throw problem
  }
}
