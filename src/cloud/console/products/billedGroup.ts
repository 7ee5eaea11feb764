import type { BilledGroup, BilledItem } from './cloudProduct'

/** A group of the services list costs what its entries do, and `sharedCost`, which belongs to none of them. */
export const billedGroup = (title: string, optionList: BilledItem[], sharedCost = 0): BilledGroup => ({
  title,
  optionList,
  cost: optionList.reduce((sum, { totalRate }) => sum + totalRate, sharedCost),
})
