/*
 * Builds a one-sheet form row by row and returns it as a buffer. The formulas name their cells by
 * address, so the service line must stay the 11th row and its columns must keep their order. With
 * VAT, 1000 in D11 gives 220 in F11 and 1220 in G11; without it, F11 is a dash and G11 repeats
 * D11.
 */
import writeExcelFile, { type Row } from 'write-excel-file/node'

/**
 * One width for each column from A to G, in the order of the headings.
 */
const widths = [28, 44, 14, 18, 14, 16, 18]
const ruled = { borderStyle: 'thin', wrap: true } as const
const money = (value?: number) => ({ ...ruled, type: Number, value, format: '#,##0.00' })
/**
 * Keeps the border and number format of a sum, but the value is now the formula's text.
 */
const formula = (value: string) => ({ ...money(), type: 'Formula' as const, value })
const blank = (label: string, value = ''): Row => [label, { value, bottomBorderStyle: 'thin' }]

/** The form with which a company bills its partner's reward. The sum goes into D11; tax and total follow from it. */
export function transferDocument({ hasVat }: { hasVat: boolean }) {
  const heads = ['Код', 'Наименование услуги', 'Количество', 'Стоимость без НДС', 'Ставка НДС', 'Сумма НДС', 'Всего']
  const rows: Row[] = [
    [{ value: 'Универсальный передаточный документ', fontWeight: 'bold', fontSize: 14 }],
    blank('Статус', hasVat ? '1 (счет-фактура и акт)' : '2 (акт)'),
    blank('Номер и дата'),
    blank('Продавец'),
    blank('Адрес продавца'),
    blank('ИНН/КПП продавца'),
    blank('Покупатель', 'ООО «Зорун»'),
    blank('Валюта', 'Российский рубль, 643'),
    [],
    heads.map((value) => ({ ...ruled, value, fontWeight: 'bold' })),
    [
      ...['—', 'Услуги по привлечению клиентов', '1'].map((value) => ({ ...ruled, value })),
      money(0),
      hasVat ? { ...money(0.22), format: '0%' } : { ...ruled, value: 'Без НДС' },
      hasVat ? formula('ROUND(D11*E11,2)') : { ...ruled, value: '—' },
      formula(hasVat ? 'D11+F11' : 'D11'),
    ],
    [],
    blank('Услуги сдал'),
    blank('Услуги принял'),
  ]
  return writeExcelFile(rows, { sheet: 'УПД', columns: widths.map((width) => ({ width })) }).toBuffer()
}
