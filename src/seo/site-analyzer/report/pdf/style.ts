/** Sizes are points; the page is A4. */
const pageWidth = 595.28
/**
 * Left, top, right and bottom, as pdfmake reads them. The deeper bottom of 56 leaves room for the
 * footer, whose own margin starts with 20 at the top and repeats the left and right values from
 * here.
 */
const margin: [number, number, number, number] = [40, 40, 40, 56]
const columnGap = 12
/**
 * 595.28 - 40 - 40 = 515.28 points between the side margins.
 */
const contentWidth = () => pageWidth - margin[0] - margin[2]

const primary = '#0e7ce9'
const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${body}</svg>`
/**
 * The round caps matter for very short strokes: the last part of the WARNING path is only 0.3 long
 * and shows as a dot because of them.
 */
const stroke = (path: string, color = '#fff', width = 2) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const badge = (color: string, path: string) =>
  svg(20, 20, `<circle cx="10" cy="10" r="10" fill="${color}"/>${stroke(path)}`)
/**
 * The stroke lies half on each side of the radius, so the ring reaches 40 + 9 = 49 from the centre
 * and just fits the box of 100.
 */
const ring = (color: string) =>
  svg(100, 100, `<circle cx="50" cy="50" r="40" fill="none" stroke="${color}" stroke-width="18"/>`)

/**
 * The names PASSED, FAILED and WARNING under `images` are the check statuses themselves, and cards
 * refer to them by name, so renaming one breaks its icon. A large card is 64 * 2 + 12 = 140 high:
 * two small ones and the gap between them.
 */
export const pdfReportStyle = {
  colors: {
    primary,
    textSecondary: '#52525b',
    textMuted: '#71717a',
    white: '#ffffff',
    lightGray: '#f1f1f3',
    greenCard: '#e3f5e6',
    redCard: '#fde8e8',
    orangeCard: '#fff1dc',
    darkCard: '#27272a',
    problem: { border: '#d9d9de', headerFill: '#ececef', bodyFill: '#f8f8f9' },
  },
  typography: {
    defaultFont: 'Roboto',
    defaultSize: 10,
    codeFont: 'Code',
    groupHeaderSize: 16,
    metric: { mainSize: 18, subSize: 10, codeSize: 8.5, footerSize: 8 },
    toc: { fontSize: 11, pageNumberBold: true },
    cover: { titleSize: 34, titleMargin: 170, subtitleSize: 16, subtitleMargin: 10 },
  },
  spacing: {
    hint: { paragraphBottom: 5, codeBlockPadding: 7, listTitleTop: 2, listTitleBottom: 3, listLeft: 6 },
    card: { paddingX: 16, paddingY: 14, titleBottom: 2 },
    sectionHeaderBottom: 14,
    tocEntryBottom: 7,
    problemTable: { headerX: 10, headerY: 8, bodyX: 10, bodyY: 8, outerBottom: 8 },
    footer: { columnGap: 12, margin: [margin[0], 20, margin[2], 0] as [number, number, number, number] },
  },
  icons: { size: 18, statusSize: 12, iconTextGap: 8 },
  cards: { heights: { small: 64, large: 64 * 2 + columnGap } },
  layout: { columnGap, cardRadius: 8 },
  lines: { section: 1, toc: 0.3 },
  button: {
    roundedRadius: 8,
    height: 70,
    fill: '#e7f2fd',
    link: { color: '#0b63ba', fontSize: 12 },
    url: { fontSize: 8 },
  },
  margin,
  background: { bigIconPos: { x: 340, y: 450 }, smallIconPos: { x: -90, y: 530 } },
  /** Drawn here rather than fetched: one picture that fails to load would end the whole document. */
  images: {
    logo: svg(
      89,
      40,
      `<circle cx="13" cy="20" r="13" fill="${primary}"/>${stroke('M8.5 14.5h9l-9 11h9', '#fff', 2.4)}` +
        '<text x="32" y="27" font-family="Roboto" font-weight="bold" font-size="20" fill="#27272a">Zorun</text>',
    ),
    bigBackgroundImage: ring('#d5e8fb'),
    smallBackgroundImage: ring('#eef5fd'),
    PASSED: badge('#2f9e44', 'M5.5 10.5l3 3 6-6.5'),
    FAILED: badge('#e03131', 'M6.5 6.5l7 7M13.5 6.5l-7 7'),
    WARNING: badge('#f08c00', 'M10 5v6M10 14.7v.3'),
  },
  contentWidth,
  // Two halves and one gap fill the line: (515.28 - 12) / 2 = 251.64.
  halfWidth: () => (contentWidth() - columnGap) / 2,
}
