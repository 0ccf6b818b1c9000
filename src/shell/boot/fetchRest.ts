// Imported first of all: it asks for the next bundles before this one runs.
window.__kxFetchRest?.()
