import codeFont from '@expo-google-fonts/pt-mono/400Regular/PTMono_400Regular.ttf?inline'
import pdfMake from 'pdfmake/build/pdfmake'
import textFonts from 'pdfmake/build/vfs_fonts'
import { saveBlob } from '@/uikit/browser/downloads'
import type { Report } from '../report'
import { reportDocument, reportFileName } from './document'
import { pdfReportStyle } from './style'

// One style that a font lacks ends the whole document, so the one file stands for all four.
const file = 'code.ttf'
pdfMake.addVirtualFileSystem({ ...textFonts, [file]: codeFont.slice(codeFont.indexOf(',') + 1) })
pdfMake.addFonts({
  [pdfReportStyle.typography.codeFont]: { normal: file, bold: file, italics: file, bolditalics: file },
})

export const savePdf = async (report: Report) =>
  saveBlob(reportFileName(report), await pdfMake.createPdf(reportDocument(report)).getBlob())
