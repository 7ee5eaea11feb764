/** The demo's panel is set up with it, and the demo's suggestion service takes no other. */
export const suggestionsKey = '0'.repeat(40)
