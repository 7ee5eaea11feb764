/** What the payment dialog is opened for. */
export type FastPayBehavior =
  | {
      /** Something that the balance does not cover: its price, or the balance that must be there; in roubles. */
      service: { cost?: number; neededBalance?: number; /** Markup of the panel's own. */ payDescription?: string }
    }
  | {
      /** Another account's balance. */
      multiAccount: { /** That account's session token. */ token: string; isVps: boolean }
    }
