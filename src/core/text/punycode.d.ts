/** The package's own module; plain "punycode" would be Node's built-in one in tests. */
declare module 'punycode/punycode.es6.js' {
  export function decode(text: string): string
  export function encode(text: string): string
}
