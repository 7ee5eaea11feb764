/** The texts of the cells of each table, row by row. The parser's document is inert: nothing in it loads or runs. */
export function readResultTables(html: string): string[][][] {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  return [...body.querySelectorAll('table')]
    .filter((table) => !table.parentElement?.closest('table'))
    .map((table) => [...table.rows].map((row) => [...row.cells].map((cell) => cell.textContent ?? '')))
}
