/** Options of a read that is dear to the server: it is not asked for again within this time, nor on focus. */
export const keptFor = (seconds: number) => ({ revalidateOnFocus: false, dedupingInterval: seconds * 1000 })
