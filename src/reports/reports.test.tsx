/*
 * Checks the report readers on odd input, the poster's text after rendering to static markup, and
 * the address for sharing.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { type AnalysisReport, readAnalysisPage, readAnalysisReport, sharedAddress } from './analysisReport'
import { ReportPoster } from './ReportPoster'

const read = (report: object) => readAnalysisReport(report) as AnalysisReport
/**
 * Each tag, and each drawing with its content, becomes a bar, so texts of neighbouring elements
 * don't run together into a false match.
 */
const textOf = (report: object) =>
  renderToStaticMarkup(<ReportPoster report={read(report)} />).replace(/<svg.*?<\/svg>|<[^>]+>/g, '|')

test('an odd entry costs only itself, and a missing day is no day of 1970', () => {
  const report = read({ id: 123, date: 0, catchRecordList: [1, { id: 7 }], fishingAdviceData: null })
  expect(report).toMatchObject({ id: '123', fishTypes: '未知鱼种', relatedCatches: [{ id: '7' }] })
  expect([report.date, report.advice, report.dayIndex]).toEqual([undefined, undefined, undefined])
  expect(readAnalysisPage({ pages: 0, records: ['x', { id: 1, date: 1798214400 }] })).toMatchObject({
    items: [{ id: '1', date: new Date('2026-12-26T00:00:00+08:00') }],
  })
})

test('the poster leaves out what the report lacks', () => {
  // The bite windows have no comment, but their one period is enough to keep them.
  const advice = {
    fishing_outlook: { title: '钓况概览', content: '' },
    bite_windows: { title: '最佳窗口期', periods: [{ time: '05:00-08:00', reason: '晨光' }] },
    risk_reminder: { title: '风险提示', content: '注意退潮' },
  }
  // The date is midnight of 5 March in China and still 4 March in UTC, so formatting it in the
  // wrong zone fails the test. The city is given because the poster must not print it.
  const poster = textOf({
    date: 1772640000,
    fishTypes: '黑鲷',
    cityName: '厦门市',
    fishingAdviceData: advice,
  })
  expect(poster).toContain('AI解读 · 3月5日 · 黑鲷')
  expect(poster).toContain('05:00-08:00 (晨光)')
  expect(poster).toContain('注意退潮')
  expect(poster).not.toMatch(/厦门市|钓况概览|装备/)
})

test('the shared address is a valid one, whatever it consists of', () => {
  const shared = (urlPrefix: string, usersId = '1 & 2') => sharedAddress(read({ urlPrefix, usersId }))
  // Unencoded, the `&` in the id would start another parameter.
  expect(shared('https://example.com/report/')).toBe('https://example.com/report/?v=1+%26+2')
  expect(shared('https://example.com/r?from=app', '7')).toBe('https://example.com/r?from=app&v=7')
  expect(shared('')).toBeUndefined()
})
