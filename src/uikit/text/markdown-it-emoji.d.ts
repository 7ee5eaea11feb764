declare module 'markdown-it-emoji' {
  import type { MarkdownIt } from 'markdown-it'
  export function full(markdown: MarkdownIt, options: { shortcuts: Record<string, string[]> }): void
}
