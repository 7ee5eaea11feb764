/** The indexer begins each message with its version, its makers and "using config file '…'...". */
export const stripIndexerBanner = (message: string) => message.replace(/Sphinx.+'\.\.\.\n/s, '')
