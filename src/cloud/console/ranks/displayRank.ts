/** The back end chooses every rank; here they are only compared, by code unit: "Z" stands before "a". */
const minRank = '0'
const maxRank = 'z'.repeat(128)

/** What has no rank comes first. */
function comparator(one?: string, other?: string) {
  const [a, b] = [one || minRank, other || minRank]
  return a === b ? 0 : a > b ? 1 : -1
}

export const useDisplayRank = () => ({ minRank, maxRank, comparator })
