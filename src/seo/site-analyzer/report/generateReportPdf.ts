import type { Report } from './report'

/** The generator and its fonts are heavy, and are fetched only now. */
export const generateReportPdf = async (report: Report) => (await import('./pdf/savePdf')).savePdf(report)
