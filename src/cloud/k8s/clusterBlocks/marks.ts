/** Names an element for the click statistics, on a page that wants its clicks counted. */
export const stAttrs = (tracked: boolean | undefined, name: string) => (tracked ? { st: name } : {})
