/** Takes parameters out of the address: path, other parameters and hash stay, and no history entry is added. */
export function dropAddressParameters(...names: string[]) {
  const url = new URL(location.href)
  for (const name of names) url.searchParams.delete(name)
  history.replaceState(history.state, '', url.pathname + url.search + url.hash)
}
