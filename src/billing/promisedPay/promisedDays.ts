/** For how many days the amount keeps the account running once a debt is covered; unknown where nothing is charged. */
export function getPromisedDays(amount: number, balance: number, dailyRate: number): number | undefined {
  if (!(dailyRate > 0)) return undefined
  return Math.max(0, Math.floor((amount + Math.min(balance, 0)) / dailyRate))
}
